// Loaded on first use: a process that keeps its tokens in memory never needs it.
const secureStore = () => require('expo-secure-store') as typeof import('expo-secure-store');

/** Readable once the phone has been unlocked after a restart, and never moved to another device. */
const thisDevice = () => ({ keychainAccessible: secureStore().AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY });

export const getSecureItem = async (key: string): Promise<string | null> =>
  secureStore().getItemAsync(key, thisDevice());

export const setSecureItem = async (key: string, value: string): Promise<void> =>
  secureStore().setItemAsync(key, value, thisDevice());

export const deleteSecureItem = async (key: string): Promise<void> =>
  secureStore().deleteItemAsync(key, thisDevice());
