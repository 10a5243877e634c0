import type { Directory, File } from 'expo-file-system';
import { BEGINNING, rejectHtmlResponse } from './rejectHtmlResponse';

// Everybody names a file by its address. Only this module and its browser form know how files are kept.

// Loaded on first use: nothing on the way to the first screen needs a file.
const fileSystem = () => require('expo-file-system') as typeof import('expo-file-system');

/**
 * Android takes no address with a bracket in it, and sees no extension behind other signs. The package writes
 * them out.
 */
const SIGNS = /[^\w./:()%-]/g;
const encodeSign = (sign: string) => `%${sign.charCodeAt(0).toString(16)}`;

const cacheFile = (path: string): File => {
  const { File, Paths } = fileSystem();
  return new File(Paths.join(Paths.cache, path).replace(SIGNS, encodeSign));
};

const cacheDirectory = (path: string): Directory => {
  const { Directory, Paths } = fileSystem();
  return new Directory(Paths.cache, path);
};

/** Writes a file below the cache directory, in place of an existing one, and returns its "file://" address. */
export async function writeCacheFile(path: string, content: string | Uint8Array): Promise<string> {
  const file = cacheFile(path);
  file.create({ intermediates: true, overwrite: true });
  file.write(content);
  return file.uri;
}

/** The same for what only this run of the app needs. A phone's cache is cleared at the next start. */
export const writeTemporaryFile = writeCacheFile;

interface CachedFile {
  uri: string;
  /** In bytes. */
  size: number;
}

const PARTIAL = '.part';

/** Brings a public file below the cache directory. It stands there only once it is whole. */
export async function downloadCacheFile(path: string, url: string): Promise<CachedFile> {
  const { File } = fileSystem();
  const file = cacheFile(path + PARTIAL);
  file.create({ intermediates: true, overwrite: true });
  try {
    await File.downloadFileAsync(url, file, { idempotent: true });
    const handle = file.open();
    const beginning = handle.readBytes(BEGINNING);
    handle.close();
    rejectHtmlResponse(beginning);
    await file.move(cacheFile(path), { overwrite: true });
  } catch (error) {
    if (file.exists) file.delete();
    throw error;
  }
  return { uri: file.uri, size: file.size };
}

/** The whole files directly in it. What was left half way goes. */
export async function listCacheDirectory(path: string): Promise<(CachedFile & { name: string })[]> {
  const { File } = fileSystem();
  const directory = cacheDirectory(path);
  const files = directory.exists ? directory.list().filter((entry) => entry instanceof File) : [];
  return files.flatMap((file) => {
    const { name, uri, size } = file;
    if (!name.endsWith(PARTIAL)) return [{ name, uri, size }];
    file.delete();
    return [];
  });
}

/** With everything in it; a missing directory is no failure. */
export async function deleteCacheDirectory(path: string): Promise<void> {
  const directory = cacheDirectory(path);
  if (directory.exists) directory.delete();
}

/** Whether it is a file of the app's own, like the copies that pickers make. */
export const isCached = (uri: string): boolean => uri.startsWith(fileSystem().Paths.cache.uri);

/** In bytes; null when there is no such file. */
export async function fileSize(uri: string): Promise<number | null> {
  const { File } = fileSystem();
  const file = new File(uri);
  return file.exists ? file.size : null;
}

export async function readFile(uri: string): Promise<Uint8Array<ArrayBuffer>> {
  const { File } = fileSystem();
  return new Uint8Array(await new File(uri).arrayBuffer());
}

/** A missing file is no failure. */
export async function deleteFile(uri: string): Promise<void> {
  const { File } = fileSystem();
  const file = new File(uri);
  if (file.exists) file.delete();
}

/** An address that a picture, a player or a link can open. It holds until the file is deleted or replaced. */
export async function openableUrl(uri: string): Promise<string> {
  return uri;
}
