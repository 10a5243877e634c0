import { createStore } from 'zustand/vanilla';
import type { MessagingAttachment } from '@/core/contract/records/messaging';
import type { MessagingPreparedFile } from '@/core/media/messagingFiles';
import { MESSAGING_ATTACHMENT_LIMITS } from '@/core/media/messagingLimits';
import { isApiError, isTemporary, mayHaveSucceeded } from '@/core/operations';
import { describeUnsentError } from '@/ui/state/describeError';
import { UploadFailure } from './uploadAttachment';

/** A file of a message that the server does not have yet. */
export interface PendingFile {
  file: MessagingPreparedFile;
  /** "missing": the device has deleted the file before it was uploaded. */
  state: 'uploading' | 'cancelling' | 'ready' | 'failed' | 'missing';
  /** The server's ID. Missing until the server has created the attachment. */
  attachmentId?: string;
  /** The response with the ID was lost, so the server may have created the attachment. */
  mayExist?: true;
  /** Why the upload has failed or waits. */
  error?: string;
  /** The connection was lost. The upload continues by itself. */
  isPaused?: true;
  /** The user has removed the file from the message. */
  isUnwanted?: true;
}

interface AttachmentListOptions {
  upload(options: {
    file: MessagingPreparedFile;
    /** The size of all files that are being uploaded, including this one. */
    uploadBytes: number;
    attachmentId?: string;
    onIdAssigned(attachmentId: string): void;
    signal: AbortSignal;
  }): Promise<MessagingAttachment>;
  /** Deletes an uploaded file that no message will contain. */
  remove(attachmentId: string, key: string): Promise<unknown>;
  onFailure(failure: UploadFailure): void;
  /** Called when something waits for the network. `continuePaused` continues it. */
  onPause(): void;
}

const { maxCount, maxConversationBytes } = MESSAGING_ATTACHMENT_LIMITS;
const DELETED_STATUSES = [404, 409, 410];

const totalSize = (files: readonly MessagingPreparedFile[]): number =>
  files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0);

function errorText({ stage, cause }: UploadFailure): string {
  if (stage === 'reconcile') return '上传结果待确认，请重试';
  return describeUnsentError(cause) ?? `上传失败，请重试或移除 · ${stage}`;
}

/**
 * The upload can continue when the network returns, or when the user has signed in again. Only the sign-in page of a
 * WiFi redirects uploads.
 */
const isInterrupted = ({ stage, cause }: UploadFailure): boolean =>
  stage === 'put-network' ||
  stage === 'put-redirect' ||
  isTemporary(cause) ||
  (isApiError(cause) && cause.status === 401);

/** The files of unsent messages. Each is uploaded as soon as the user has chosen it. */
export function createAttachmentList({ upload, remove, onFailure, onPause }: AttachmentListOptions) {
  const store = createStore<{ items: PendingFile[] }>(() => ({ items: [] }));
  const running = new Map<string, AbortController>();

  const idOf = ({ file }: PendingFile) => file.clientAttachmentId;
  const find = (id: string) => store.getState().items.find((item) => idOf(item) === id);
  const change = (id: string, change: Partial<PendingFile>) =>
    store.setState(({ items }) => ({
      items: items.map((item) => (idOf(item) === id ? { ...item, ...change } : item)),
    }));

  function pause(id: string) {
    change(id, { error: '等待连接，恢复后继续', isPaused: true });
    onPause();
  }

  function discard(id: string) {
    running.get(id)?.abort();
    running.delete(id);
    find(id)?.file.dispose();
    store.setState(({ items }) => ({ items: items.filter((item) => idOf(item) !== id) }));
  }

  async function start(id: string): Promise<void> {
    const item = find(id);
    if (!item) return;
    const controller = new AbortController();
    running.set(id, controller);
    const isCurrent = () => running.get(id) === controller;
    const state = item.isUnwanted ? 'cancelling' : 'uploading';
    change(id, { state, error: undefined, isPaused: undefined });
    const uploading = store.getState().items.filter((each) => each.state === 'uploading');
    try {
      const attachment = await upload({
        file: item.file,
        uploadBytes: totalSize(uploading.map(({ file }) => file)),
        attachmentId: item.attachmentId,
        onIdAssigned(attachmentId) {
          if (!isCurrent()) return;
          change(id, { attachmentId });
          if (find(id)?.isUnwanted) cancel(id);
        },
        signal: controller.signal,
      });
      if (isCurrent()) change(id, { state: 'ready', attachmentId: attachment.id });
    } catch (error) {
      if (!isCurrent()) return;
      const failure = error instanceof UploadFailure ? error : new UploadFailure('reconcile', error);
      if (mayHaveSucceeded(failure.cause)) change(id, { mayExist: true });
      const now = find(id);
      // A removed file still needs its ID if the server may have it. Otherwise there is nothing to delete there.
      if (isInterrupted(failure) && (!now?.isUnwanted || now.mayExist)) return pause(id);
      if (now?.isUnwanted) return discard(id);
      change(id, { state: 'failed', error: errorText(failure) });
      onFailure(failure);
    } finally {
      if (isCurrent()) running.delete(id);
    }
  }

  async function cancel(id: string): Promise<void> {
    change(id, { state: 'cancelling', error: undefined, isPaused: undefined, isUnwanted: true });
    const attachmentId = find(id)?.attachmentId;
    if (!attachmentId) {
      // The server can delete the file only by its ID. A running upload returns that soon, or else start another one.
      if (!running.has(id)) await start(id);
      return;
    }
    running.get(id)?.abort();
    running.delete(id);
    try {
      await remove(attachmentId, id);
      discard(id);
    } catch (error) {
      if (isApiError(error) && DELETED_STATUSES.includes(error.status)) discard(id);
      else if (isTemporary(error)) pause(id);
      else change(id, { state: 'failed', error: '服务端清理失败，请重试' });
    }
  }

  return {
    store,

    /**
     * Returns false and adds nothing when the message would have too many or too large files. `others` are those that
     * it already has.
     */
    add(files: MessagingPreparedFile[], others: readonly PendingFile[] = []): boolean {
      const all = [...others.map(({ file }) => file), ...files];
      if (all.length > maxCount || totalSize(all) > maxConversationBytes) {
        for (const file of files) file.dispose();
        return false;
      }
      store.setState(({ items }) => ({
        items: [...items, ...files.map((file): PendingFile => ({ file, state: 'uploading' }))],
      }));
      for (const { clientAttachmentId } of files) start(clientAttachmentId);
      return true;
    },

    /** Continues with the files that were stored when the app ended. */
    restore(stored: readonly PendingFile[]): void {
      store.setState(({ items }) => ({ items: [...stored, ...items] }));
      for (const item of stored) {
        if (item.state === 'cancelling') cancel(idOf(item));
        else if (item.state === 'uploading') start(idOf(item));
      }
    },

    /** Continues what the network has interrupted. */
    continuePaused(): void {
      for (const item of store.getState().items) {
        if (!item.isPaused) continue;
        if (item.isUnwanted) cancel(idOf(item));
        else start(idOf(item));
      }
    },

    retry(id: string): void {
      const item = find(id);
      if (item?.state !== 'failed') return;
      if (item.isUnwanted) cancel(id);
      else start(id);
    },

    remove(id: string): void {
      const state = find(id)?.state;
      if (state && state !== 'cancelling') cancel(id);
    },

    /** Resolves when the upload has ended, even if it has failed. Resolves to undefined when the file was removed. */
    settled: (id: string): Promise<PendingFile | undefined> =>
      new Promise((resolve) => {
        const check = () => {
          const item = find(id);
          if (item?.state === 'uploading') return;
          unsubscribe();
          resolve(item);
        };
        const unsubscribe = store.subscribe(check);
        check();
      }),

    /** Call this when the message with these files was sent. */
    release(ids: readonly string[]): void {
      for (const id of ids) discard(id);
    },

    /** Discards all files, without deleting them from the server. */
    clear(): void {
      for (const item of store.getState().items) discard(idOf(item));
    },
  };
}
