import AsyncStorage from '@react-native-async-storage/async-storage';
import type { DeviceKey } from './keys';

/** Removes what stands under these keys, each with its many. */
export async function removeRecords(keys: readonly DeviceKey[]): Promise<void> {
  const all = await AsyncStorage.getAllKeys();
  await AsyncStorage.multiRemove(
    all.filter((each) => keys.some((key) => each === key || each.startsWith(`${key}:`))),
  );
}
