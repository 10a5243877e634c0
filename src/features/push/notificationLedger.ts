/** Stores the IDs of the latest notifications, so that none is handled twice. */
export function createNotificationLedger(cap = 256) {
  const seen = new Set<string>();
  return {
    accept(notificationId: string): boolean {
      if (seen.has(notificationId)) return false;
      seen.add(notificationId);
      const [oldest] = seen;
      if (seen.size > cap && oldest !== undefined) seen.delete(oldest);
      return true;
    },
  };
}
