import { fileSize, readFile, writeCacheFile } from './files';

const mockDisk = new Map<string, Uint8Array>();

// The package itself runs here, over a disk that reads addresses as strictly as Android does.
jest.mock('expo-modules-core', () => {
  class FileSystemPath {
    uri: string;
    constructor(address: string) {
      if (/[^\w.():/%-]/.test(address)) throw new Error(`no type, or no file at all, for ${address}`);
      this.uri = address;
    }
    validatePath() {}
  }
  class FileSystemFile extends FileSystemPath {
    create() {}
    write(content: Uint8Array) {
      mockDisk.set(decodeURIComponent(this.uri), content);
    }
    get exists() {
      return mockDisk.has(decodeURIComponent(this.uri));
    }
    get size() {
      return mockDisk.get(decodeURIComponent(this.uri))?.length;
    }
    async bytes() {
      return mockDisk.get(decodeURIComponent(this.uri));
    }
  }
  const native = {
    FileSystemFile,
    FileSystemDirectory: FileSystemPath,
    cacheDirectory: 'file:///data/cache/',
  };
  return { requireNativeModule: () => native };
});

test('a file keeps its name, whatever people call their files', async () => {
  const path = 'quillspire-share/[终稿] 报告 (1) {a}`~+&=,;@$!.pdf';
  const uri = await writeCacheFile(path, Uint8Array.of(1, 2, 3));
  expect([...mockDisk.keys()]).toEqual([`file:///data/cache/${path}`]);
  expect(await fileSize(uri)).toBe(3);
  expect(await readFile(uri)).toEqual(Uint8Array.of(1, 2, 3));
});
