import type { QueryClient } from '@tanstack/react-query';
import { deleteStoredRecords } from '@/core/storage/deleteStoredRecords';
import { DEVICE_KEYS } from '@/core/storage/keys';

/** Throws away every answer of the server that is held or kept. What people wrote and chose stays. */
export async function clearServerData(queryClient: QueryClient): Promise<void> {
  queryClient.clear();
  await deleteStoredRecords([DEVICE_KEYS.queryCache, DEVICE_KEYS.publicRecords]);
}
