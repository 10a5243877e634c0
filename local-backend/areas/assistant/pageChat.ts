/*
 * Answers questions about the page a user is looking at and keeps those conversations. All
 * accounts share one list in the state, and a conversation is tied to its owner and to a page key
 * made of surface and page ID. Sending a message checks the request, finds or prepares a
 * conversation and calls `streamReply`, whose `save` callback appends the answer.
 */
import { randomUUID } from 'node:crypto';
import { isPageRef, pageRefKey, parsePageRefKey } from '@/core/contract/pageRef';
import type { PageChatMessage } from '@/core/contract/records/pageChat';
import { findSampleUser } from '../../accounts';
import { defineArea, defineState } from '../../area';
import { invalid, notFound } from '../../problems';
import { answerTo } from './answers';
import { isModel, MODEL_MENU } from './modelMenu';
import { PRESET_PERSONAS, personasOf } from './samplePersonas';
import { streamReply } from './streamReply';

const GUIDE = 'archive-guide';
const DEFAULT_MODEL = MODEL_MENU.freeDefault?.model ?? '';

/**
 * Looked up by the surface of a parsed page reference, so a new surface needs an entry here.
 */
const SUGGESTIONS = {
  archive: ['这一期主要说了什么？', '里面的做法，今天可以从哪里开始？', '有没有一句话值得记下来？'],
  wiki: ['这个词和平时的用法有什么不同？'],
  scripture: ['这一段可以怎么读？'],
  ebook: ['读完这一章，可以试着做什么？'],
};

interface PageConversation {
  id: string;
  ownerId: string;
  page: string;
  /** Oldest first. */
  messages: PageChatMessage[];
}

const message = (role: 'user' | 'assistant', content: string, at: number): PageChatMessage => ({
  id: randomUUID(),
  role,
  content,
  createdAt: new Date(at).toISOString(),
});

/** Newest first. */
const conversations = defineState(({ accounts, now }): PageConversation[] => {
  // Gives one sample user a conversation from 26 hours ago, answered 9 seconds after the question.
  // `answerTo` returns the answer in pieces, which are joined.
  const lin = findSampleUser(accounts, 'lin');
  const [question, asked] = ['水开之前在等什么？', now() - 26 * 3_600_000];
  const answer = answerTo(question).join('');
  const messages = [message('user', question, asked), message('assistant', answer, asked + 9000)];
  return [{ id: randomUUID(), ownerId: lin.id, page: 'archive:kettle-7m30', messages }];
});

/** Questions to the assistant about the current page. */
export const pageChatArea = defineArea({
  state: conversations,
  handlers: {
    getPageChatSuggestions({ query }) {
      const page = parsePageRefKey(`${query.get('surface')}:${query.get('pageId')}`);
      if (!page) throw invalid({ pageId: 'names no page' });
      return { suggestions: SUGGESTIONS[page.surface] };
    },

    getPageChatOptions: () => ({
      defaultPersonaSlug: GUIDE,
      personas: PRESET_PERSONAS.filter(({ enabled }) => enabled).map(({ slug, name }) => ({
        persona: { slug, name },
        defaultModel: DEFAULT_MODEL,
      })),
    }),

    listPageChatConversations({ query, account, state }) {
      // Compared as text with the stored key, so it must have the same form as the result of
      // `pageRefKey`, such as `archive:kettle-7m30`.
      const page = `${query.get('surface')}:${query.get('pageId')}`;
      // Filtering keeps the order of the list, so the newest conversation stays first.
      const own = conversations(state).filter((each) => each.ownerId === account.id && each.page === page);
      return { conversations: own.map(({ id }) => ({ id })) };
    },

    listPageChatConversationMessages({ param, account, state }) {
      const conversation = conversations(state).find(({ id }) => id === param('conversationId'));
      // Also covers a conversation that wasn't found, whose owner is undefined.
      if (conversation?.ownerId !== account.id) throw notFound('conversation');
      return { messages: conversation.messages };
    },

    sendPageChatMessage(request) {
      const { body, account, state, now } = request;
      // The defaults replace only fields that are left out. An explicit null stays null and is
      // refused by the checks below.
      const { pageRef, message: text, conversationId, personaSlug = GUIDE, modelId = DEFAULT_MODEL } = body;
      if (!isPageRef(pageRef) || !text?.trim()) throw invalid({ message: 'asks nothing about a page' });
      if (!isModel(modelId)) throw invalid({ modelId: 'is not on the menu' });
      const persona = personasOf(account, state).find(({ slug }) => slug === personaSlug);
      if (!persona?.enabled) throw invalid({ personaSlug: 'cannot be talked to' });

      const page = pageRefKey(pageRef);
      const existing = conversations(state).find(({ id }) => id === conversationId);
      // A conversation can't be carried over to another page: a given ID must belong to the
      // account and to this very page. Without an ID a new conversation begins.
      if (conversationId && (existing?.ownerId !== account.id || existing.page !== page)) {
        throw notFound('conversation');
      }
      // A new conversation is not yet in the state here; it is added only after `streamReply` has
      // returned.
      const conversation = existing ?? { id: randomUUID(), ownerId: account.id, page, messages: [] };
      const response = streamReply(request, {
        text,
        conversationId: conversation.id,
        model: modelId,
        reason: { type: 'page_chat', description: '询问页面内容' },
        save: ({ content }) => conversation.messages.push(message('assistant', content, state.now())),
      });
      // If `streamReply` throws, this line isn't reached and no empty conversation is left behind.
      // `unshift` keeps the list newest first.
      if (!existing) conversations(state).unshift(conversation);
      // The question has to be appended before `save` runs, as messages are kept in order of
      // arrival. It carries the time of the request, the answer the time at which it was saved.
      conversation.messages.push(message('user', text, now));
      return response;
    },
  },
});
