import AsyncStorage from '@react-native-async-storage/async-storage';
import type { QueryClient } from '@tanstack/react-query';
import { DEVICE_KEYS } from '@/core/storage/keys';

/** Throws away every answer of the server that is held or kept. What people wrote and chose stays. */
export async function forgetServerRecords(queryClient: QueryClient): Promise<void> {
  queryClient.clear();
  const keys = await AsyncStorage.getAllKeys();
  const { queryCache, publicRecords } = DEVICE_KEYS;
  await AsyncStorage.multiRemove(
    keys.filter((key) => key === queryCache || key.startsWith(`${publicRecords}:`)),
  );
}
