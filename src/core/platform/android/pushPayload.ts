import type { Notification } from 'expo-notifications';

/** Returns the record that the server sent. Firebase turns all values into strings, but `version` is a number. */
export function payloadOf({ request }: Pick<Notification, 'request'>): unknown {
  const { content, trigger } = request;
  // On iPhones, the record is not in `content.data` but in the payload of the trigger.
  const data = content.data ?? (trigger && 'payload' in trigger ? trigger.payload : null);
  if (!data) return null;
  return typeof data.version === 'string' ? { ...data, version: Number(data.version) } : data;
}
