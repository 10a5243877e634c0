import type { Notification } from 'expo-notifications';

/** The record that the server sent. Firebase hands every value over as text; the format's version is a number. */
export function payloadOf({ request }: Pick<Notification, 'request'>): unknown {
  const { content, trigger } = request;
  // Apple's service leaves the record beside its own part, where the package does not look for it.
  const data = content.data ?? (trigger && 'payload' in trigger ? trigger.payload : null);
  if (!data) return null;
  return typeof data.version === 'string' ? { ...data, version: Number(data.version) } : data;
}
