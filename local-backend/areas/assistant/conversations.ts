/*
 * Serves the assistant's conversations: creating, listing, editing and deleting them, and
 * exchanging messages. They sit in one map in the state, keyed by ID across accounts, so handlers
 * reach one through `conversationOf`, which checks the owner, or several through `ownedBy`.
 * Sending a message hands the work to `streamReply`, and the answer enters the conversation
 * through the `save` callback given to it. Stored times are milliseconds and the persona is only a
 * slug; `toConversation` turns both into what clients receive.
 */
import { randomUUID } from 'node:crypto';
import type { AiConversation, AiMessage } from '@/core/contract/records/assistant';
import { type Account, findSampleUser, type SampleUser } from '../../accounts';
import { defineArea, defineState } from '../../area';
import type { OperationRequest } from '../../operation';
import { pageAfter } from '../../pageAfter';
import { invalid, notFound } from '../../problems';
import type { State } from '../../state';
import { isModel, modelMenuOf } from './modelMenu';
import { LINS_CONVERSATIONS, SUS_CONVERSATIONS, ZHOUS_CONVERSATIONS } from './sampleConversations';
import { personasOf } from './samplePersonas';
import { streamReply } from './streamReply';

const CONVERSATIONS_A_PAGE = 20;
const MESSAGES_A_PAGE = 40;
/** A conversation without a title is named after a question. */
const TITLE_LENGTH = 20;
const HOUR_MS = 3_600_000;

interface StoredConversation {
  id: string;
  ownerId: string;
  title: string | null;
  personaSlug: string | null;
  isPinned: boolean;
  /** Oldest first. */
  messages: AiMessage[];
  /** The `clientMessageId` of every question. */
  asked: Set<string>;
  lastMessageAt: number | null;
  updatedAt: number;
}

/**
 * The keys are passed to `findSampleUser`, so each must be the name of a sample user.
 */
const samples = { lin: LINS_CONVERSATIONS, zhou: ZHOUS_CONVERSATIONS, su: SUS_CONVERSATIONS };

export const conversations = defineState(({ accounts, now }) => {
  const all = Object.entries(samples).flatMap(([user, list]) => {
    const { id: ownerId } = findSampleUser(accounts, user as SampleUser);
    return list.map((sample, index): StoredConversation => {
      // Spreads the samples over the past: index 0 is 1 hour old, index 1 is 18 hours, index 2 is
      // 35. The sample lists therefore run from newest to oldest.
      const updatedAt = now() - (index * 17 + 1) * HOUR_MS;
      // The order of the fields matters. A sample can replace `isPinned`, which stands before the
      // spread, but not the fields after it. Messages get IDs that are stable between runs: the
      // first one of a sample is its ID followed by `-1`.
      return {
        isPinned: false,
        ...sample,
        ownerId,
        messages: sample.messages.map((message, index) => ({ ...message, id: `${sample.id}-${index + 1}` })),
        asked: new Set(),
        lastMessageAt: sample.messages.length > 0 ? updatedAt : null,
        updatedAt,
      };
    });
  });
  return new Map(all.map((conversation) => [conversation.id, conversation]));
});

type InConversation = Pick<OperationRequest<'getConversation'>, 'param' | 'account' | 'state'>;

function conversationOf({ param, account, state }: InConversation): StoredConversation {
  const conversation = conversations(state).get(param('conversationId'));
  // A missing conversation has no `ownerId` and fails the same comparison as one of another
  // account, so both give the same answer.
  if (conversation?.ownerId !== account.id) throw notFound('conversation');
  return conversation;
}

/**
 * Builds a new array, so a caller may sort it or delete from the map while looping over it.
 */
const ownedBy = ({ id }: Account, state: State) =>
  [...conversations(state).values()].filter(({ ownerId }) => ownerId === id);

function personaNamed(
  slug: unknown,
  { account, state }: Pick<OperationRequest, 'account' | 'state'>,
): string {
  const persona = personasOf(account, state).find((each) => each.slug === slug);
  // A persona that doesn't exist and one that is switched off are refused alike.
  if (!persona?.enabled) throw invalid({ personaSlug: 'cannot be talked to' });
  return persona.slug;
}

/**
 * Unlike `personaNamed`, this ignores `enabled`: a conversation still shows its persona after that
 * has been switched off. The result is null if no persona was chosen or the slug is no longer
 * found.
 */
function personaOf(slug: string | null, account: Account, state: State): AiConversation['persona'] {
  const persona = personasOf(account, state).find((each) => each.slug === slug);
  if (!persona) return null;
  const { name, description, inputPlaceholders } = persona;
  return { slug: persona.slug, name, description, inputPlaceholders };
}

function toConversation(stored: StoredConversation, account: Account, state: State): AiConversation {
  const { id, title, personaSlug, isPinned, lastMessageAt, updatedAt } = stored;
  return {
    id,
    title,
    persona: personaOf(personaSlug, account, state),
    isPinned,
    lastMessageAt: lastMessageAt === null ? null : new Date(lastMessageAt).toISOString(),
    updatedAt: new Date(updatedAt).toISOString(),
  };
}

export const assistantConversationArea = defineArea({
  state: conversations,
  handlers: {
    listConversations({ account, state, query }) {
      // Pinned conversations come first. Two with the same pin state give 0, and only then does
      // the later `updatedAt` decide.
      const listed = ownedBy(account, state).sort(
        (a, b) => Number(b.isPinned) - Number(a.isPinned) || b.updatedAt - a.updatedAt,
      );
      const { page, nextCursor } = pageAfter(listed, ({ id }) => id, {
        cursor: query.get('cursor'),
        length: CONVERSATIONS_A_PAGE,
      });
      return { items: page.map((each) => toConversation(each, account, state)), nextCursor };
    },
    getConversation: (request) => toConversation(conversationOf(request), request.account, request.state),
    createConversation(request) {
      const { account, body, state, now } = request;
      const conversation: StoredConversation = {
        id: randomUUID(),
        ownerId: account.id,
        title: null,
        personaSlug: personaNamed(body.personaSlug, request),
        isPinned: false,
        messages: [],
        asked: new Set(),
        lastMessageAt: null,
        updatedAt: now,
      };
      conversations(state).set(conversation.id, conversation);
      return { id: conversation.id };
    },
    updateConversation(request) {
      const conversation = conversationOf(request);
      const { body } = request;
      // One request changes one field. `personaSlug` goes before `title`, and a body with neither
      // sets the pin, where anything but `true` unpins. `updatedAt` stays as it was, so a rename
      // doesn't move the conversation up the list.
      if ('personaSlug' in body) conversation.personaSlug = personaNamed(body.personaSlug, request);
      else if ('title' in body) {
        const title = String(body.title).trim();
        if (!title) throw invalid({ title: 'is empty' });
        conversation.title = title;
      } else conversation.isPinned = body.isPinned === true;
    },
    deleteConversation(request) {
      // The lookup throws before anything is deleted if the conversation belongs to someone else.
      conversations(request.state).delete(conversationOf(request).id);
    },
    deleteAllConversations({ account, state }) {
      for (const { id } of ownedBy(account, state)) conversations(state).delete(id);
    },
    digestConversation(request) {
      // Called only for its check that the conversation exists and is the account's own.
      conversationOf(request);
    },

    listMessages(request) {
      // `reverse` works in place, so it needs a copy; the stored list must stay oldest first.
      const newestFirst = [...conversationOf(request).messages].reverse();
      const { page, nextCursor } = pageAfter(newestFirst, ({ id }) => id, {
        cursor: request.query.get('cursor'),
        length: MESSAGES_A_PAGE,
      });
      return { items: page, nextCursor };
    },
    sendMessage(request) {
      const conversation = conversationOf(request);
      const { content, model, clientMessageId, regenerateAssistantMessageId: replacedId } = request.body;
      if (!isModel(model)) throw invalid({ model: 'is not on the menu' });
      const { messages, asked } = conversation;
      // Must be read before `asked.add` below, or every question would look like a repeat.
      const isRepeat = asked.has(clientMessageId);
      const replacedExists = messages.some(({ id, role }) => id === replacedId && role === 'assistant');
      // A repeat is let through because the first attempt may already have put a new answer, with
      // another ID, in the place of the old one.
      if (replacedId && !replacedExists && !isRepeat) throw notFound('message');

      // Puts a new answer where the replaced one stood, or appends if there is none to replace.
      // With messages q1, a1, q2 and a1 replaced, the new answer lands at index 1 and q2 stays
      // last.
      const saveMessage = (message: AiMessage) => {
        const index = messages.findIndex(({ id }) => id === replacedId);
        if (index < 0) messages.push(message);
        else messages[index] = message;
        conversation.lastMessageAt = conversation.updatedAt = request.state.now();
      };
      const none = { ragSources: [], attachments: [] };
      const response = streamReply(request, {
        text: content,
        clientMessageId,
        conversationId: conversation.id,
        model,
        reason: { type: 'chat', description: '与 AI 助理的对话' },
        save(reply) {
          const { id, credits: creditsConsumed, sources: ragSources } = reply;
          saveMessage({
            ...none,
            id,
            role: 'assistant',
            content: reply.content,
            creditsConsumed,
            ragSources,
          });
          // Names the conversation once an answer is saved, and only while the title is null, so a
          // title the user has set is kept.
          conversation.title ??= content.slice(0, TITLE_LENGTH);
        },
      });
      // Comes after `streamReply`, so if that call throws, neither the question nor its ID is
      // recorded.
      asked.add(clientMessageId);
      if (!replacedId && !isRepeat) {
        // A regenerated answer or a repeated send belongs to a question that is already stored, so
        // no second copy is added. The client's own ID becomes the ID of the message.
        saveMessage({ ...none, id: clientMessageId, role: 'user', content, creditsConsumed: null });
      }
      return response;
    },

    listModels: ({ account }) => modelMenuOf(account),
  },
});
