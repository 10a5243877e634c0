import type { Href } from 'expo-router';
import type { AiConversation } from '@/core/contract/records/assistant';
import type { InboxThread } from '@/core/contract/records/inbox';
import type { MessagingSearchHit } from '@/core/contract/records/messaging';
import { searchable } from '@/core/contract/typedText';
import { screenHref } from '@/core/navigation/screenHref';
import { assistantTitle } from '@/features/chat/conversation/assistantTitle';
import type { SoughtMessage } from '@/features/messaging/search/soughtMessage';
import { noticeTitle } from '../inbox/notices';

export interface MessageSearchResult {
  key: string;
  /** What kind of thing was found. */
  lane: '助理' | '私信' | '通知';
  title: string;
  preview: string | null;
  route: Href;
  /** The conversation opens at this message. */
  sought?: SoughtMessage;
}

export const messageResult = (
  { message, conversation }: MessagingSearchHit,
  words: string,
): MessageSearchResult => ({
  key: `dm:${message.id}`,
  lane: '私信',
  title: conversation.title,
  preview: message.content.text,
  route: screenHref('MSG_CONVERSATION', { conversationRef: conversation.ref }),
  sought: { conversationRef: conversation.ref, messageId: message.id, words },
});

/** The words of a system notice are the app's own, whatever the server calls it. */
const titleOf = ({ source, title, template }: InboxThread): string =>
  source === 'system' || title === null ? noticeTitle(template) : title;

const has = (title: string, words: string) => searchable(title).includes(searchable(words));

/** The conversations with an assistant whose title has the words in it. */
export const assistantResults = (talks: readonly AiConversation[], words: string): MessageSearchResult[] =>
  talks
    .map((talk) => ({ id: talk.id, ...assistantTitle(talk) }))
    .filter(({ title }) => has(title, words))
    .map(({ id, title, name }) => ({
      key: `ai:${id}`,
      lane: '助理',
      title,
      preview: name === title ? null : name,
      route: screenHref('CHAT_CONVERSATION', { conversationId: id }),
    }));

/** The threads whose title has the words in it. */
export function noticeResults(threads: readonly InboxThread[], words: string): MessageSearchResult[] {
  return threads
    .filter((thread) => has(titleOf(thread), words))
    .map((thread) => ({
      key: `inbox:${thread.id}`,
      lane: '通知',
      title: titleOf(thread),
      preview: thread.source === 'system' ? null : thread.preview,
      route: screenHref('INBOX_THREAD', { threadId: thread.id }),
    }));
}
