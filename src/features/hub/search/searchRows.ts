import type { Href } from 'expo-router';
import type { AiConversation } from '@/core/contract/records/assistant';
import type { InboxThread } from '@/core/contract/records/inbox';
import type { MessagingSearchHit } from '@/core/contract/records/messaging';
import { normalizeForSearch } from '@/core/contract/typedText';
import { screenHref } from '@/core/navigation/screenHref';
import { assistantTitle } from '@/features/chat/conversation/assistantTitle';
import type { SearchTarget } from '@/features/messaging/search/searchTarget';
import { noticeTitle } from '../inbox/notices';

export interface MessageSearchResult {
  key: string;
  category: '助理' | '私信' | '通知';
  title: string;
  preview: string | null;
  route: Href;
  /** The conversation opens at this message. */
  target?: SearchTarget;
}

export const messageResult = (
  { message, conversation }: MessagingSearchHit,
  searchText: string,
): MessageSearchResult => ({
  key: `dm:${message.id}`,
  category: '私信',
  title: conversation.title,
  preview: message.content.text,
  route: screenHref('MSG_CONVERSATION', { conversationRef: conversation.ref }),
  target: { conversationRef: conversation.ref, messageId: message.id, searchText },
});

/** System notices have a title from the app, even if the server sends one. */
const titleOf = ({ source, title, template }: InboxThread): string =>
  source === 'system' || title === null ? noticeTitle(template) : title;

const contains = (title: string, searchText: string) =>
  normalizeForSearch(title).includes(normalizeForSearch(searchText));

/** The conversations with the assistant whose title contains the text. */
export const assistantResults = (
  talks: readonly AiConversation[],
  searchText: string,
): MessageSearchResult[] =>
  talks
    .map((talk) => ({ id: talk.id, ...assistantTitle(talk) }))
    .filter(({ title }) => contains(title, searchText))
    .map(({ id, title, name }) => ({
      key: `ai:${id}`,
      category: '助理',
      title,
      preview: name === title ? null : name,
      route: screenHref('CHAT_CONVERSATION', { conversationId: id }),
    }));

export function noticeResults(threads: readonly InboxThread[], searchText: string): MessageSearchResult[] {
  return threads
    .filter((thread) => contains(titleOf(thread), searchText))
    .map((thread) => ({
      key: `inbox:${thread.id}`,
      category: '通知',
      title: titleOf(thread),
      preview: thread.source === 'system' ? null : thread.preview,
      route: screenHref('INBOX_THREAD', { threadId: thread.id }),
    }));
}
