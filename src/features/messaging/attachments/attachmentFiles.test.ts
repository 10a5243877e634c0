import type { MessagingAttachment } from '@/core/contract/records/messaging';
import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import { createSharePort } from '@/core/files/share';
import { openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { createAttachmentFiles } from './createAttachmentFiles';
import { useShare } from './useShare';

const mockDevice = new Set<string>();
jest.mock('@/core/platform/files', () => ({
  fileSize: async (uri: string) => (mockDevice.has(uri) ? 1 : null),
  openableUrl: async (uri: string) => uri,
}));

const file = (id: string) => ({ id, kind: 'file' }) as MessagingAttachment;
const settled = () => new Promise(setImmediate);

/** A cache for 30 bytes, and files of 10 bytes each. */
function startFiles() {
  mockDevice.clear();
  const fetched: string[] = [];
  const signals: AbortSignal[] = [];
  const files = createAttachmentFiles(async ({ id }, signal) => {
    fetched.push(id);
    signals.push(signal);
    await settled();
    mockDevice.add(id);
    return {
      kind: 'local-download',
      uri: id,
      contentType: 'a/b',
      byteLength: 10,
      dispose: async () => void mockDevice.delete(id),
    } as LocalDownloadArtifact;
  }, 30);
  const use = async (id: string) => (await files.acquire(file(id))).dispose();
  return { ...files, fetched, signals, use, onDevice: () => [...mockDevice].join(' ') };
}

test('a file is downloaded once for all callers, and the least recently used files are deleted first', async () => {
  const files = startFiles();
  const shown = files.acquire(file('a'));
  await Promise.all(['a', 'b', 'c'].map(files.use));
  await files.use('b');
  expect(files.fetched).toEqual(['a', 'b', 'c']);
  await files.use('d');
  expect(files.onDevice()).toBe('a b d');
  await (await shown).dispose();
  await files.use('e');
  expect(files.onDevice()).toBe('a d e');
});

test('a recalled file is deleted when nothing shows it any more, and a file that the system has deleted is downloaded again', async () => {
  const files = startFiles();
  const shown = await files.acquire(file('a'));
  files.deleteFile('a');
  expect(files.onDevice()).toBe('a');
  await shown.dispose();
  await shown.dispose();
  expect(files.onDevice()).toBe('');

  await files.use('b');
  mockDevice.delete('b');
  await files.use('b');
  expect(files.fetched).toEqual(['a', 'b', 'b']);
  files.deleteAll();
  expect(files.onDevice()).toBe('');
});

test('a download is cancelled when its last caller has aborted, and not before', async () => {
  const files = startFiles();
  const callers = [new AbortController(), new AbortController()];
  const results = callers.map(({ signal }) => files.acquire(file('a'), signal).catch(() => 'gone'));
  await settled;
  callers[0]?.abort();
  expect(files.signals[0]?.aborted).toBe(false);
  callers[1]?.abort();
  expect(files.signals[0]?.aborted).toBe(true);
  expect(await Promise.all(results)).toEqual(['gone', 'gone']);
  await settled();
  expect(files.onDevice()).toBe('');
});

test('a phone keeps a shared file, and deletes it when it is recalled', async () => {
  const files = startFiles();
  const shareAsync = jest.fn();
  openApp({ share: createSharePort({ isAvailableAsync: async () => true, shareAsync }) });
  const { result } = await renderHook(useShare, undefined);
  const uri = 'file:///a';
  await result.share({ title: '', failure: '', fetch: (signal) => files.acquire(file(uri), signal) });
  expect(shareAsync).toHaveBeenCalledTimes(1);
  expect(files.onDevice()).toBe(uri);
  files.deleteFile(uri);
  expect(files.onDevice()).toBe('');
});
