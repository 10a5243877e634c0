import type { Href } from 'expo-router';
import type { InboxThread } from '@/core/contract/records/inbox';
import type { MessagingSearchHit } from '@/core/contract/records/messaging';
import { screenHref } from '@/core/navigation/screenHref';
import { noticeTitle } from '../inbox/notices';

export interface MessageSearchResult {
  key: string;
  /** What kind of thing was found. */
  lane: '私信' | '通知';
  title: string;
  preview: string | null;
  route: Href;
}

export const messageResult = ({ message, conversation }: MessagingSearchHit): MessageSearchResult => ({
  key: `dm:${message.id}`,
  lane: '私信',
  title: conversation.title,
  preview: message.content.text,
  route: screenHref('MSG_CONVERSATION', { conversationRef: conversation.ref }),
});

/** The words of a system notice are the app's own, whatever the server calls it. */
const titleOf = ({ source, title, template }: InboxThread): string =>
  source === 'system' || title === null ? noticeTitle(template) : title;

/** The threads whose title has the words in it. */
export function noticeResults(threads: readonly InboxThread[], words: string): MessageSearchResult[] {
  const wanted = words.toLocaleLowerCase();
  return threads
    .filter((thread) => titleOf(thread).toLocaleLowerCase().includes(wanted))
    .map((thread) => ({
      key: `inbox:${thread.id}`,
      lane: '通知',
      title: titleOf(thread),
      preview: thread.source === 'system' ? null : thread.preview,
      route: screenHref('INBOX_THREAD', { threadId: thread.id }),
    }));
}
