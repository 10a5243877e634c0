/*
 * Turns stored conversations, messages and accounts into the records that one participant gets to
 * see. Nothing is changed here; every view is computed anew from the store's data. What a
 * participant has cleared or hidden is filtered out first, and previews and pages build on that
 * filtered list. Recalled messages keep their place but lose their content.
 */
import type {
  MessagingConversation,
  MessagingMessage,
  MessagingPublicProfile,
} from '@/core/contract/records/messaging';
import type { Account, Accounts } from '../../accounts';
import { HttpProblem } from '../../problems';
import { type Conversation, lastActivity, type Participant, type StoredMessage } from './messagingStore';

// How conversations and messages look to one of the participants.

const PAGE_LENGTH = 30;

/**
 * An account that no longer exists, or has neither name, gets the placeholder at the end.
 */
export const nameOf = (account: Account | undefined): string =>
  account?.preferences.displayName ?? account?.profile.uniqueId ?? '已注销用户';

/**
 * With `sharesConversation`, the user can always be written to: the profile's setting is only about new conversations.
 */
export function toPublicProfile(
  { id, preferences, profile }: Account,
  sharesConversation = false,
): MessagingPublicProfile {
  return {
    profileRef: id,
    uniqueId: profile.uniqueId ?? '',
    displayNickname: preferences.displayName ?? '',
    about: profile.about,
    avatar: { url: profile.avatarUrl },
    acceptsMessages: sharesConversation || profile.initialDmAccess === 'open',
  };
}

/** The messages that this user has neither hidden nor cleared. */
export const shownTo = ({ messages }: Conversation, { cleared, hidden }: Participant): StoredMessage[] =>
  messages.slice(cleared).filter(({ id }) => !hidden.has(id));

export function toMessage(
  accounts: Accounts,
  { ref, title }: Conversation,
  me: Participant,
  message: StoredMessage,
): MessagingMessage {
  const { id, authorId, isRecalled, text, attachments, createdAt } = message;
  // Null stands for the platform, which is shown under the conversation's title. An id without an
  // account also gives undefined here, but ends up with the placeholder name.
  const author = authorId === null ? undefined : accounts.get(authorId);
  return {
    id,
    conversationRef: ref,
    direction: authorId === me.accountId ? 'self' : 'peer',
    state: isRecalled ? 'recalled' : 'visible',
    author: {
      displayName: authorId === null ? title : nameOf(author),
      avatarUrl: author?.profile.avatarUrl ?? null,
    },
    content: { text: isRecalled ? '' : text },
    attachments: isRecalled ? [] : attachments.map(({ record }) => record),
    createdAt: new Date(createdAt).toISOString(),
  };
}

/**
 * Both `read` and `cleared` count from the first message, so the larger one is where unread
 * messages can begin: with 2 read and 5 cleared, counting starts at the sixth. Own, recalled and
 * hidden messages don't count. A conversation marked by hand shows at least 1.
 */
export const unreadCount = (conversation: Conversation, me: Participant): number => {
  const unread = conversation.messages
    .slice(Math.max(me.read, me.cleared))
    .filter(
      ({ id, authorId, isRecalled }) => authorId !== me.accountId && !isRecalled && !me.hidden.has(id),
    ).length;
  return me.isMarkedUnread ? Math.max(unread, 1) : unread;
};

export function toConversation(
  accounts: Accounts,
  conversation: Conversation,
  me: Participant,
): MessagingConversation {
  const { ref, kind, title, participants } = conversation;
  // Compares objects, not ids, so `me` has to be the conversation's own participant object; a copy
  // would be taken for the partner. With the platform there is no other participant and the result
  // is undefined.
  const partnerId = participants.find((each) => each !== me)?.accountId;
  const partner = partnerId === undefined ? undefined : accounts.get(partnerId);
  // The preview follows what this user still sees, whereas `lastActivityAt` looks at the whole
  // conversation.
  const last = shownTo(conversation, me).at(-1);
  return {
    ref,
    kind,
    title: kind === 'platform' ? title : nameOf(partner),
    counterpart:
      partnerId === undefined
        ? undefined
        : {
            profileRef: partnerId,
            displayName: nameOf(partner),
            avatarUrl: partner?.profile.avatarUrl ?? null,
          },
    unreadCount: unreadCount(conversation, me),
    pinned: me.pinned,
    muted: me.muted,
    archived: me.archived,
    blockedByMe: me.hasBlocked,
    canReply: kind === 'platform' || (!!partner && !participants.some(({ hasBlocked }) => hasBlocked)),
    preview: last?.isRecalled ? '消息已撤回' : (last?.text ?? null),
    previewAttachmentKind: (!last?.isRecalled && last?.attachments[0]?.record.kind) || null,
    lastActivityAt: new Date(lastActivity(conversation)).toISOString(),
  };
}

/** The page before the cursor, or the newest one. Its oldest message comes first. */
export function pageOf(
  accounts: Accounts,
  conversation: Conversation,
  me: Participant,
  cursor: string | null = null,
) {
  const end = cursor === null ? conversation.messages.length : Number(cursor);
  if (!Number.isInteger(end)) throw new HttpProblem(400, 'INVALID_CURSOR');
  // The cursor is a message's fixed `place`, not an index into the filtered list, so hiding
  // messages between two requests doesn't shift the pages.
  const earlier = shownTo(conversation, me).filter(({ place }) => place < end);
  // Of 120 visible messages the first page holds places 90 to 119 and hands out cursor "90"; the
  // next one holds 60 to 89. The cursor is null once nothing older is left.
  const page = earlier.slice(-PAGE_LENGTH);
  return {
    items: page.map((message) => toMessage(accounts, conversation, me, message)),
    nextCursor: earlier.length > page.length ? String(page[0]?.place) : null,
  };
}
