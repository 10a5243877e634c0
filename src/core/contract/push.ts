export const PUSH_PLATFORMS = ['ios', 'android'] as const;
export const PUSH_PROVIDERS = ['apns', 'fcm', 'expo'] as const;
export const PUSH_PROVIDERS_SUPPORTED_V1 = ['apns', 'fcm'] as const;
export const PUSH_ENVIRONMENTS = ['sandbox', 'production'] as const;

export const PUSH_NOTIFICATION_TYPES = ['dm_message', 'platform_message', 'daily_content_digest'] as const;
/** When a type is added, the compiler reports all code that has to handle it. */
export type PushNotificationType = (typeof PUSH_NOTIFICATION_TYPES)[number];

export const PUSH_ROUTE_KEYS = ['messaging-conversation', 'inbox-thread', 'content-digest'] as const;
export const PUSH_TYPE_ROUTE_KEYS = {
  dm_message: 'messaging-conversation',
  platform_message: 'inbox-thread',
  daily_content_digest: 'content-digest',
} as const satisfies Record<PushNotificationType, (typeof PUSH_ROUTE_KEYS)[number]>;

export const PUSH_PREFERENCE_DEFAULTS = {
  directMessages: true,
  platformMessages: true,
  dailyContentUpdates: true,
} as const;
export const PUSH_DAILY_DIGEST_SEND_TIME = { time: '09:00', timeZone: 'Asia/Tokyo' } as const;
