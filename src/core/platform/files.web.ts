import { BEGINNING, rejectHtmlResponse } from './rejectHtmlResponse';

// The browser keeps the files in the private file system of this origin. Their addresses look like those of a phone;
// what a picker gives ("blob:", "data:") is read like a file too.

const ROOT = 'file:///cache/';

/** Addresses handed out for files, to be given back when their file goes. */
const openUrls = new Map<string, string>();

/** Files that go with this tab: nobody would clear them after it. */
const passing = new Map<string, Blob>();

const isMissing = (error: unknown) => error instanceof DOMException && error.name === 'NotFoundError';

async function directoryAt(names: string[], create = false): Promise<FileSystemDirectoryHandle> {
  let directory = await navigator.storage.getDirectory();
  for (const name of names) directory = await directory.getDirectoryHandle(name, { create });
  return directory;
}

function split(path: string): [directory: string[], name: string] {
  const names = path.split('/').filter(Boolean);
  return [names, names.pop() ?? ''];
}

async function blobAt(uri: string): Promise<Blob | null> {
  if (!uri.startsWith(ROOT)) return (await fetch(uri)).blob();
  const inMemory = passing.get(uri);
  if (inMemory) return inMemory;
  const [names, name] = split(uri.slice(ROOT.length));
  try {
    return await (await (await directoryAt(names)).getFileHandle(name)).getFile();
  } catch (error) {
    if (isMissing(error)) return null;
    throw error;
  }
}

async function existingBlobAt(uri: string): Promise<Blob> {
  const blob = await blobAt(uri);
  if (!blob) throw new Error('no such file');
  return blob;
}

function forgetUrl(uri: string) {
  const url = openUrls.get(uri);
  if (url) URL.revokeObjectURL(url);
  openUrls.delete(uri);
}

async function remove(path: string) {
  const [names, name] = split(path);
  try {
    await (await directoryAt(names)).removeEntry(name, { recursive: true });
  } catch (error) {
    if (!isMissing(error)) throw error;
  }
}

export async function writeCacheFile(path: string, content: string | Uint8Array): Promise<string> {
  const [names, name] = split(path);
  const file = await (await directoryAt(names, true)).getFileHandle(name, { create: true });
  const stream = await file.createWritable();
  await stream.write(content as string | Uint8Array<ArrayBuffer>);
  await stream.close();
  const uri = ROOT + [...names, name].join('/');
  forgetUrl(uri);
  return uri;
}

export async function writeTemporaryFile(path: string, content: string | Uint8Array): Promise<string> {
  const uri = ROOT + path;
  passing.set(uri, new Blob([content as string | Uint8Array<ArrayBuffer>]));
  forgetUrl(uri);
  return uri;
}

export async function downloadCacheFile(path: string, url: string) {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`no file: ${response.status}`);
  const content = new Uint8Array(await response.arrayBuffer());
  rejectHtmlResponse(content.subarray(0, BEGINNING));
  return { uri: await writeCacheFile(path, content), size: content.length };
}

export async function listCacheDirectory(path: string) {
  const files: { name: string; uri: string; size: number }[] = [];
  try {
    for await (const [name, handle] of (await directoryAt(path.split('/'))).entries()) {
      if (handle.kind !== 'file') continue;
      const { size } = await (handle as FileSystemFileHandle).getFile();
      files.push({ name, size, uri: `${ROOT}${path}/${name}` });
    }
  } catch (error) {
    if (!isMissing(error)) throw error;
  }
  return files;
}

export async function deleteCacheDirectory(path: string): Promise<void> {
  for (const uri of [...openUrls.keys(), ...passing.keys()]) {
    if (!uri.startsWith(`${ROOT}${path}/`)) continue;
    forgetUrl(uri);
    passing.delete(uri);
  }
  await remove(path);
}

export const isCached = (uri: string): boolean => uri.startsWith(ROOT);

export async function fileSize(uri: string): Promise<number | null> {
  return (await blobAt(uri))?.size ?? null;
}

export async function readFile(uri: string): Promise<Uint8Array<ArrayBuffer>> {
  return new Uint8Array(await (await existingBlobAt(uri)).arrayBuffer());
}

export async function deleteFile(uri: string): Promise<void> {
  if (uri.startsWith('blob:')) URL.revokeObjectURL(uri);
  if (!uri.startsWith(ROOT)) return;
  forgetUrl(uri);
  if (!passing.delete(uri)) await remove(uri.slice(ROOT.length));
}

export async function openableUrl(uri: string): Promise<string> {
  if (!uri.startsWith(ROOT)) return uri;
  const known = openUrls.get(uri);
  if (known) return known;
  const url = URL.createObjectURL(await existingBlobAt(uri));
  openUrls.set(uri, url);
  return url;
}
