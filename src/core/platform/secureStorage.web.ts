// The browser has no secure store. Values lie in its database, encrypted with a key that no script can read out.
const DATABASE = 'quillspire.secure';
const STORE = 'values';
const ENCRYPTION_KEY = 'encryption-key';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const settled = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

let database: Promise<IDBDatabase> | undefined;

function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open(DATABASE, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(STORE);
  return settled(request);
}

async function values(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  database ??= openDatabase();
  return (await database).transaction(STORE, mode).objectStore(STORE);
}

async function readKey(): Promise<CryptoKey | undefined> {
  return settled((await values('readonly')).get(ENCRYPTION_KEY));
}

async function encryptionKey(): Promise<CryptoKey> {
  const kept = await readKey();
  if (kept) return kept;
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // Another tab may have been quicker: its key stays.
  await settled((await values('readwrite')).add(made, ENCRYPTION_KEY)).catch(() => {});
  return (await readKey()) ?? made;
}

export const secureStorage = {
  async getItem(key: string): Promise<string | null> {
    const sealed: Sealed | undefined = await settled((await values('readonly')).get(key));
    if (!sealed) return null;
    const { iv, data } = sealed;
    const plain = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, await encryptionKey(), data);
    return new TextDecoder().decode(plain);
  },

  async setItem(key: string, value: string): Promise<void> {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const text = new TextEncoder().encode(value);
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await encryptionKey(), text);
    await settled((await values('readwrite')).put({ iv, data } satisfies Sealed, key));
  },

  async removeItem(key: string): Promise<void> {
    await settled((await values('readwrite')).delete(key));
  },
};
