import type { Href } from 'expo-router';
import { INVALID, number, orNull, type Parsed, type Parser, record, text } from '@/core/contract/parsers';
import {
  PUSH_NOTIFICATION_TYPES,
  PUSH_TYPE_ROUTE_KEYS,
  type PushNotificationType,
} from '@/core/contract/push';
import type { OperationId } from '@/core/contract/registry';
import { TAB_ROOTS } from '@/core/navigation';
import { screenHref } from '@/core/navigation/screenHref';

const nonEmptyText: Parser<string> = (value) => (value === '' ? INVALID : text(value));

/** Rejects texts: the platform code has already converted the version to a number. */
const version: Parser<number> = (value) => (typeof value === 'string' ? INVALID : number(value));

const payload = record({
  version,
  notificationId: nonEmptyText,
  type: nonEmptyText,
  /** The ID of a conversation or of an inbox thread. */
  entityId: orNull(text),
  routeKey: orNull(text),
  sentAt: nonEmptyText,
});
/** The data that the server sends with a notification. */
export type PushPayload = Parsed<typeof payload>;

/** Returns null for anything else. */
export function decodePushPayload(raw: unknown): PushPayload | null {
  const read = payload(raw);
  return read === INVALID ? null : read;
}

type Kind = PushNotificationType | 'fallback';

/** "." and ".." would change the address, and half a surrogate pair cannot be part of one. */
const isValidId = (value: string | null): value is string =>
  !!value && !/^\.{1,2}$|[\ud800-\udfff]/u.test(value);

function kindOf({ version, type, routeKey, entityId }: PushPayload): Kind {
  const kind = PUSH_NOTIFICATION_TYPES.find((known) => known === type);
  if (version !== 1 || !kind || routeKey !== PUSH_TYPE_ROUTE_KEYS[kind]) return 'fallback';
  return kind === 'daily_content_digest' || isValidId(entityId) ? kind : 'fallback';
}

/** The page that a tap on the notification opens. Unknown types open the messages. */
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
  /** Operations that return data of the signed-in user. */
  own?: OperationId[];
  /** Operations that return the same data to all users. */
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

/** The operations whose cached data the notification makes stale. */
export const invalidationsFor = (payload: PushPayload): Stale => STALE[kindOf(payload)];
