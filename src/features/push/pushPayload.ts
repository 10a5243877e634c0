import type { Href } from 'expo-router';
import { PUSH_TYPE_ROUTE_KEYS } from '@/core/contract/push';
import { number, orNull, type Read, type Reader, record, text, UNFIT } from '@/core/contract/read';
import type { OperationId } from '@/core/contract/registry';
import { TAB_ROOTS } from '@/core/navigation';
import { screenHref } from '@/core/navigation/screenHref';

const someText: Reader<string> = (value) => (value === '' ? UNFIT : text(value));

const payload = record({
  version: number,
  notificationId: someText,
  type: someText,
  /** What it is about: a conversation, or a thread of the inbox. */
  entityId: orNull(text),
  routeKey: orNull(text),
  sentAt: someText,
});
/** What the server sends along with a notification. */
export type PushPayload = Read<typeof payload>;

/** null for what is none. */
export function decodePushPayload(raw: unknown): PushPayload | null {
  const read = payload(raw);
  return read === UNFIT ? null : read;
}

type Kind = 'messaging' | 'inbox' | 'digest' | 'fallback';

/** "." and ".." would lead to another address. */
const isName = (value: string | null): value is string => !!value && value !== '.' && value !== '..';

function kindOf({ version, type, routeKey, entityId }: PushPayload): Kind {
  const is = (known: keyof typeof PUSH_TYPE_ROUTE_KEYS) =>
    type === known && routeKey === PUSH_TYPE_ROUTE_KEYS[known];
  if (version !== 1) return 'fallback';
  if (is('daily_content_digest')) return 'digest';
  if (!isName(entityId)) return 'fallback';
  if (is('dm_message')) return 'messaging';
  return is('platform_message') ? 'inbox' : 'fallback';
}

/** Where somebody wants to go who taps the notification. What this version does not know opens the messages. */
export function destinationFor(payload: PushPayload): Href {
  const id = payload.entityId ?? '';
  switch (kindOf(payload)) {
    case 'messaging':
      return screenHref('MSG_CONVERSATION', { conversationRef: id });
    case 'inbox':
      return screenHref('INBOX_THREAD', { threadId: id });
    case 'digest':
      return TAB_ROOTS.contents;
    case 'fallback':
      return TAB_ROOTS.chat;
  }
}

interface Stale {
  /** Operations of the person who is signed in. */
  own?: OperationId[];
  public?: OperationId[];
}

const STALE: Record<Kind, Stale> = {
  messaging: {
    own: [
      'listMessagingConversations',
      'getMessagingSummary',
      'getMessagingConversation',
      'listMessagingMessages',
    ],
  },
  inbox: { own: ['listInboxThreads', 'getInboxSummary', 'getInboxThread', 'listInboxMessages'] },
  digest: { public: ['listPublicVideos'] },
  fallback: {
    own: ['listMessagingConversations', 'listInboxThreads', 'getMessagingSummary', 'getInboxSummary'],
  },
};

/** What the app has read before and what is old now. */
export const invalidationsFor = (payload: PushPayload): Stale => STALE[kindOf(payload)];
