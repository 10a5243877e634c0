import type { MessagingAttachment } from '@/core/contract/records/messaging';
import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import { type PictureSize, pictureSize } from '@/core/pictureSize';
import { fileSize, openableUrl, readFile } from '@/core/platform/files';

const MOST_BYTES = 200 * 1024 * 1024;

/** A file of a message on the device. `dispose` says that the borrower no longer needs it. */
export interface AttachmentFile extends LocalDownloadArtifact {
  /** What a picture or a player can open. */
  url: string;
  /** Of pictures, as far as they say it. */
  size: PictureSize | null;
}

/** Dark lines on nothing would not be seen on a dark ground. */
export const mayBeTransparent = ({ contentType }: AttachmentFile): boolean => contentType !== 'image/jpeg';

interface Copy {
  transfer: AbortController;
  arrival: Promise<AttachmentFile>;
  /** Once it has arrived. */
  file?: AttachmentFile;
  users: number;
}

type Download = (attachment: MessagingAttachment, signal: AbortSignal) => Promise<LocalDownloadArtifact>;

/**
 * Fetches each file once for everybody who shows, plays or shares it. What nobody uses any more stays for the
 * next time, until there is too much: then what was not seen for longest goes.
 */
export function createAttachmentFiles(download: Download, mostBytes = MOST_BYTES) {
  /** By the attachment's id. What was let go of last stands at the end. */
  const kept = new Map<string, Copy>();

  function removeUnlessNeeded(id: string, copy: Copy) {
    if (copy.users > 0 || kept.get(id) === copy) return;
    copy.transfer.abort();
    copy.file?.dispose().catch(() => {});
  }

  function forget(id: string) {
    const copy = kept.get(id);
    kept.delete(id);
    if (copy) removeUnlessNeeded(id, copy);
  }

  function makeRoom() {
    let bytes = [...kept.values()].reduce((sum, { file }) => sum + (file?.byteLength ?? 0), 0);
    for (const [id, { file, users }] of kept) {
      if (bytes <= mostBytes) return;
      if (!file || users > 0) continue;
      bytes -= file.byteLength;
      forget(id);
    }
  }

  async function fetchFile(attachment: MessagingAttachment, signal: AbortSignal): Promise<AttachmentFile> {
    const file = await download(attachment, signal);
    const size = attachment.kind === 'image' ? pictureSize(await readFile(file.uri)) : null;
    return { ...file, url: await openableUrl(file.uri), size };
  }

  function begin(attachment: MessagingAttachment): Copy {
    const { id } = attachment;
    const transfer = new AbortController();
    const copy: Copy = { transfer, arrival: fetchFile(attachment, transfer.signal), users: 0 };
    kept.set(id, copy);
    copy.arrival.then(
      (file) => {
        copy.file = file;
        removeUnlessNeeded(id, copy);
        makeRoom();
      },
      () => {
        if (kept.get(id) === copy) kept.delete(id);
      },
    );
    return copy;
  }

  return {
    /** The file, which stays at least until it is disposed of. Whoever aborts no longer waits for it. */
    async borrow(attachment: MessagingAttachment, signal?: AbortSignal): Promise<AttachmentFile> {
      const { id } = attachment;
      const known = kept.get(id);
      // A full device clears its cache, also while the app runs.
      const isGone = known?.file && (await fileSize(known.file.uri)) === null;
      if (isGone && kept.get(id) === known) forget(id);

      const copy = kept.get(id) ?? begin(attachment);
      copy.users += 1;
      let isHeld = true;
      const letGo = () => {
        if (!isHeld) return;
        isHeld = false;
        copy.users -= 1;
        if (kept.get(id) === copy) {
          kept.delete(id);
          // A transfer that nobody waits for ends.
          if (copy.file || copy.users > 0) kept.set(id, copy);
        }
        removeUnlessNeeded(id, copy);
        makeRoom();
      };
      if (signal?.aborted) letGo();
      signal?.addEventListener('abort', letGo);
      try {
        const file = await copy.arrival;
        if (!isHeld) throw new Error('nobody waits for this file any more');
        return { ...file, dispose: async () => letGo() };
      } catch (error) {
        letGo();
        throw error;
      } finally {
        signal?.removeEventListener('abort', letGo);
      }
    },

    /** It goes as soon as nobody shows it. */
    forget,
    forgetAll: () => [...kept.keys()].forEach(forget),
  };
}
