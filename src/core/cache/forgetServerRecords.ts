import type { QueryClient } from '@tanstack/react-query';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { removeRecords } from '@/core/storage/removeRecords';

/** Throws away every answer of the server that is held or kept. What people wrote and chose stays. */
export async function forgetServerRecords(queryClient: QueryClient): Promise<void> {
  queryClient.clear();
  await removeRecords([DEVICE_KEYS.queryCache, DEVICE_KEYS.publicRecords]);
}
