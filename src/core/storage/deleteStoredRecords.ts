import AsyncStorage from '@react-native-async-storage/async-storage';
import type { DeviceKey } from './keys';
import { readJson } from './readJson';

async function keysUnder(keys: readonly DeviceKey[]): Promise<readonly string[]> {
  const all = await AsyncStorage.getAllKeys();
  return all.filter((each) => keys.some((key) => each === key || each.startsWith(`${key}:`)));
}

/** Reads the records with these keys, and those with a suffix. */
export const readStoredRecords = async (keys: readonly DeviceKey[]): Promise<unknown[]> =>
  Promise.all((await keysUnder(keys)).map(readJson));

/** Deletes the records with these keys, and those with a suffix, such as `key:suffix`. */
export async function deleteStoredRecords(keys: readonly DeviceKey[]): Promise<void> {
  await AsyncStorage.multiRemove(await keysUnder(keys));
}

/**
 * Replaces each of these records with the result of `update`; null deletes it. A record that cannot be read at the moment
 * stays as it is.
 */
export async function updateStoredRecords(
  keys: readonly DeviceKey[],
  update: (stored: unknown) => unknown,
): Promise<void> {
  const replace = async (key: string) => {
    const next = update(await readJson(key));
    if (next === null) await AsyncStorage.removeItem(key);
    else await AsyncStorage.setItem(key, JSON.stringify(next));
  };
  await Promise.allSettled((await keysUnder(keys)).map(replace));
}
