import type { QueryClient } from '@tanstack/react-query';
import { deleteStoredRecords } from '@/core/storage/deleteStoredRecords';
import { DEVICE_KEYS } from '@/core/storage/keys';

/** Deletes all cached server data, also on the device. Texts and settings of the user are kept. */
export async function clearServerData(queryClient: QueryClient): Promise<void> {
  queryClient.clear();
  await deleteStoredRecords([DEVICE_KEYS.queryCache, DEVICE_KEYS.publicRecords]);
}
