import AsyncStorage from '@react-native-async-storage/async-storage';

/** Android cannot read a row of more than 2 MB, and a character needs up to three bytes. */
export const MAX_ROW_LENGTH = 600_000;

/** The delays before a failed read is retried. */
const RETRY_DELAYS_MS = [20, 200];

const isTooLong = (error: unknown) => error instanceof Error && /too big/i.test(error.message);

async function getItem(key: string): Promise<string | null> {
  for (const delay of RETRY_DELAYS_MS) {
    try {
      return await AsyncStorage.getItem(key);
    } catch (error) {
      if (isTooLong(error)) return null;
      await new Promise((resolve) => setTimeout(resolve, delay));
    }
  }
  return AsyncStorage.getItem(key);
}

/**
 * Returns null when nothing is stored, or when it can never be read. Throws when reading fails but may succeed later.
 */
export async function readJson(key: string): Promise<unknown> {
  const text = await getItem(key);
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}
