import { APP_WEB_ORIGIN, ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { parseUrl } from '@/core/contract/url';
import { type Account, findAccount, normalizeEmail } from '../../accounts';
import { defineArea, defineState } from '../../area';
import type { OperationRequest } from '../../operation';
import { HttpProblem, invalid, notFound } from '../../problems';
import { checkedText, requireUniqueId } from './conversations';
import { messaging } from './state';
import { toConversation, toPublicProfile } from './views';

/** Link previews of website pages, by path. */
const PAGES: Record<string, { title: string; description?: string }> = {
  '/wiki/pao-cha/': {
    title: '泡茶的次序',
    description: '先后不乱，手就不乱。水温、时间，和最容易被省掉的一步。',
  },
  '/archive/kettle-7m30/': { title: '等水开', description: '七分半钟，什么也不做。' },
  '/ebook/tea-in-the-rain/': { title: '雨里喝茶' },
  '/link/content-zen': { title: '静澜', description: '给清晨和睡前的冥想音乐。' },
};

const SUPPORT = 'Quillspire 支持';

/** Enough to look for other users, too few to guess email addresses. */
const MAX_SEARCHES = 12;
const SEARCH_PERIOD_MS = 20_000;
const searches = defineState(() => new Map<string, number[]>());

function countSearch({ account, state, now }: Pick<OperationRequest, 'account' | 'state' | 'now'>): void {
  const recent = (searches(state).get(account.id) ?? []).filter((at) => at > now - SEARCH_PERIOD_MS);
  if (recent.length >= MAX_SEARCHES) throw new HttpProblem(429, 'RATE_LIMITED', 'too many searches');
  searches(state).set(account.id, [...recent, now]);
}

export const peopleArea = defineArea({
  handlers: {
    getMessagingPublicProfile({ param, account, state }) {
      const other = state.accounts.get(param('profileRef'));
      if (!other) throw notFound('profile');
      return toPublicProfile(other, !!messaging(state).findBetween(account.id, other.id));
    },

    getPublicMessagingProfileByUniqueId({ param, state }) {
      const account = findAccount(state.accounts, ({ profile }) => profile.uniqueId === param('uniqueId'));
      if (!account?.profile.publicProfileEnabled) throw notFound('profile');
      return toPublicProfile(account);
    },

    searchMessagingDirectoryExact(request) {
      const { account, query, state } = request;
      countSearch(request);
      const wanted = normalizeEmail(query.get('q') ?? '');
      if (!wanted) throw invalid({ q: 'is empty' });
      const isWanted = ({ email, profile }: Account) => email === wanted || profile.uniqueId === wanted;
      const found = findAccount(state.accounts, isWanted);
      // Without a unique ID, other users could not recognise this one.
      if (!found?.profile.uniqueId) return { profile: null, existingConversation: null };
      const conversation = messaging(state).findBetween(account.id, found.id);
      const me = conversation?.participants.find(({ accountId }) => accountId === account.id);
      return {
        profile: toPublicProfile(found, !!conversation),
        existingConversation: conversation && me ? toConversation(state.accounts, conversation, me) : null,
      };
    },

    listMessagingContacts: ({ account, state }) => ({
      items: messaging(state)
        .allOf(account.id)
        .flatMap(({ conversation, me }) => {
          const partner = conversation.participants.find((each) => each !== me);
          const other = partner && state.accounts.get(partner.accountId);
          return other ? [{ conversationRef: conversation.ref, profile: toPublicProfile(other, true) }] : [];
        })
        .slice(0, 50),
    }),

    createPeerMessagingConversation(request) {
      const { account, body, state } = request;
      const { findBetween, startConversation, sendMessage, find } = messaging(state);
      const other = state.accounts.get(body.profileRef);
      if (!other) throw notFound('profile');
      if (other === account) throw new HttpProblem(409, 'MESSAGING_SELF');
      requireUniqueId(request);
      const existing = findBetween(account.id, other.id);
      const isClosed = existing
        ? existing.participants.some(({ hasBlocked }) => hasBlocked)
        : other.profile.initialDmAccess !== 'open';
      if (isClosed) throw new HttpProblem(403, 'MESSAGING_RECIPIENT_UNAVAILABLE');
      const text = checkedText(body.body);
      const conversation = existing ?? startConversation([account.id, other.id]);
      sendMessage(conversation, account.id, { text });
      return {
        conversation: toConversation(state.accounts, conversation, find(conversation.ref, account.id).me),
      };
    },

    createMessagingSupportConversation({ account, body, state }) {
      const { startConversation, sendMessage, find } = messaging(state);
      const text = checkedText(body.body);
      const conversation = startConversation([account.id], body.subject?.trim() || SUPPORT);
      sendMessage(conversation, account.id, { text });
      return {
        conversation: toConversation(state.accounts, conversation, find(conversation.ref, account.id).me),
      };
    },

    getMessagingLinkPreview({ query }) {
      const url = parseUrl(query.get('url') ?? '');
      const isOurs = url && [APP_WEB_ORIGIN, ROOT_WEB_ORIGIN].includes(url.origin);
      if (!isOurs) throw invalid({ url: 'is no page of this product' });
      return PAGES[url.pathname] ?? {};
    },
  },
});
