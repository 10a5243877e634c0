import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { deleteFile, writeCacheFile } from '@/core/platform/files';
import { BinaryContractError } from './binaryContract';

/** A downloaded file. Whoever receives it owns it and disposes of it. */
export interface LocalDownloadArtifact {
  kind: 'local-download';
  uri: string;
  /** As a person should see it: the file itself has a longer name. */
  filename: string;
  contentType: string;
  byteLength: number;
  /** Deletes the file; a second call does nothing. */
  dispose(): Promise<void>;
}

export interface DownloadStorage {
  write(
    filename: string,
    bytes: Uint8Array<ArrayBuffer>,
    contentType: string,
  ): Promise<LocalDownloadArtifact>;
}

const SHARE_DIRECTORY = 'quillspire-share';

function safeArtifactFilename(wished: string): string {
  const name = wished.replace(/[^A-Za-z0-9._-]/g, '_');
  if (/^\.{0,2}$/.test(name)) throw new BinaryContractError('invalid-headers');
  return name;
}

/** Keeps downloads in the cache directory, where two of the same name do not meet. */
export function createDeviceDownloadStorage(randomUuid: () => string = newIdempotencyKey): DownloadStorage {
  return {
    async write(wished, bytes, contentType) {
      const filename = safeArtifactFilename(wished);
      const uri = await writeCacheFile(`${SHARE_DIRECTORY}/${randomUuid()}-${filename}`, bytes);
      return {
        kind: 'local-download',
        uri,
        filename,
        contentType,
        byteLength: bytes.length,
        dispose: () => deleteFile(uri),
      };
    },
  };
}

export const createDownloadStorage = (): DownloadStorage => createDeviceDownloadStorage();

interface ObjectUrls {
  create(content: Blob): string;
  revoke(url: string): void;
}

/** Keeps downloads in memory, for surroundings without files. */
export function createMemoryDownloadStorage(
  urls: ObjectUrls = { create: URL.createObjectURL, revoke: URL.revokeObjectURL },
): DownloadStorage {
  return {
    async write(wished, bytes, contentType) {
      const filename = safeArtifactFilename(wished);
      const uri = urls.create(new Blob([bytes], { type: contentType }));
      let isHeld = true;
      return {
        kind: 'local-download',
        uri,
        filename,
        contentType,
        byteLength: bytes.length,
        async dispose() {
          if (isHeld) urls.revoke(uri);
          isHeld = false;
        },
      };
    },
  };
}
