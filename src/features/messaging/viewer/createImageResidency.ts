import { createStore } from 'zustand/vanilla';
import type { MessagingAttachment } from '@/core/contract/records/messaging';
import { canDecode } from '@/core/imageSize';
import type { AttachmentFile } from '../attachments/createAttachmentFiles';

export interface MessageImagePageState {
  status: 'loading' | 'ready' | 'cannot-decode' | 'failed';
  /** Missing until it is loaded. */
  file?: AttachmentFile;
}

/** An image that is loading, or that was acquired. */
interface AcquiredImage {
  abortController: AbortController;
  file?: AttachmentFile;
}

type AcquireImage = (attachment: MessagingAttachment, signal: AbortSignal) => Promise<AttachmentFile>;

/** Loads the current image and the ones next to it, and releases them when they are further away. */
export function createImageResidency(acquire: AcquireImage) {
  const pages = createStore<ReadonlyMap<string, MessageImagePageState>>()(() => new Map());
  const acquired = new Map<string, AcquiredImage>();
  let resident: readonly MessagingAttachment[] = [];

  function setPage(id: string, page: MessageImagePageState | null) {
    const next = new Map(pages.getState());
    if (page) next.set(id, page);
    else next.delete(id);
    pages.setState(next, true);
  }

  async function load(attachment: MessagingAttachment) {
    const { id } = attachment;
    // A failed image is loaded again only by `retry`.
    if (pages.getState().has(id)) return;
    const image: AcquiredImage = { abortController: new AbortController() };
    acquired.set(id, image);
    setPage(id, { status: 'loading' });
    try {
      const file = await acquire(attachment, image.abortController.signal);
      if (acquired.get(id) !== image) return file.dispose();
      image.file = file;
      setPage(id, { status: canDecode(file.size) ? 'ready' : 'cannot-decode', file });
    } catch {
      if (acquired.get(id) !== image) return;
      acquired.delete(id);
      setPage(id, { status: 'failed' });
    }
    loadResident();
  }

  /** The other images wait until the current one has loaded. */
  function loadResident() {
    const [current, ...around] = resident;
    if (!current) return;
    load(current);
    if (pages.getState().get(current.id)?.status !== 'loading') around.forEach(load);
  }

  function retry(...ids: string[]) {
    for (const id of ids) if (pages.getState().get(id)?.status === 'failed') setPage(id, null);
    loadResident();
  }

  return {
    pages,

    /** Loads these images and releases all others. The first one is the current image. */
    keep(attachments: readonly MessagingAttachment[]) {
      resident = attachments;
      for (const [id, { abortController, file }] of acquired) {
        if (resident.some((attachment) => attachment.id === id)) continue;
        acquired.delete(id);
        setPage(id, null);
        abortController.abort();
        file?.dispose();
      }
      loadResident();
    },

    retry,
    retryFailed: () => retry(...pages.getState().keys()),
  };
}
