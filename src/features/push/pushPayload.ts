import type { Href } from 'expo-router';
import {
  PUSH_NOTIFICATION_TYPES,
  PUSH_TYPE_ROUTE_KEYS,
  type PushNotificationType,
} from '@/core/contract/push';
import { INVALID, number, orNull, type Read, type Reader, record, text } from '@/core/contract/read';
import type { OperationId } from '@/core/contract/registry';
import { TAB_ROOTS } from '@/core/navigation';
import { screenHref } from '@/core/navigation/screenHref';

const someText: Reader<string> = (value) => (value === '' ? INVALID : text(value));

/** No text: the device's adapter has made it a number. */
const version: Reader<number> = (value) => (typeof value === 'string' ? INVALID : number(value));

const payload = record({
  version,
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
  return read === INVALID ? null : read;
}

type Kind = PushNotificationType | 'fallback';

/** "." and ".." would lead to another address, and half of a character to none. */
const isName = (value: string | null): value is string =>
  !!value && !/^\.{1,2}$|[\ud800-\udfff]/u.test(value);

function kindOf({ version, type, routeKey, entityId }: PushPayload): Kind {
  const kind = PUSH_NOTIFICATION_TYPES.find((known) => known === type);
  if (version !== 1 || !kind || routeKey !== PUSH_TYPE_ROUTE_KEYS[kind]) return 'fallback';
  return kind === 'daily_content_digest' || isName(entityId) ? kind : 'fallback';
}

/** Where somebody wants to go who taps the notification. What this version does not know opens the messages. */
export function destinationFor(payload: PushPayload): Href {
  const id = payload.entityId ?? '';
  switch (kindOf(payload)) {
    case 'dm_message':
      return screenHref('MSG_CONVERSATION', { conversationRef: id });
    case 'platform_message':
      return screenHref('INBOX_THREAD', { threadId: id });
    case 'daily_content_digest':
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
  dm_message: {
    own: [
      'listMessagingConversations',
      'getMessagingSummary',
      'getMessagingConversation',
      'listMessagingMessages',
    ],
  },
  platform_message: { own: ['listInboxThreads', 'getInboxSummary', 'getInboxThread', 'listInboxMessages'] },
  daily_content_digest: { public: ['listPublicVideos'] },
  fallback: {
    own: ['listMessagingConversations', 'listInboxThreads', 'getMessagingSummary', 'getInboxSummary'],
  },
};

/** What the app has read before and what is old now. */
export const invalidationsFor = (payload: PushPayload): Stale => STALE[kindOf(payload)];
