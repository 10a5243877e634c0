import { createStore } from 'zustand/vanilla';
import type { MessagingAttachment } from '@/core/contract/records/messaging';
import type { MessagingPreparedFile } from '@/core/media/messagingFiles';
import { MESSAGING_ATTACHMENT_LIMITS } from '@/core/media/messagingLimits';
import { isApiError, isTemporary } from '@/core/operations';
import { describeUnsentError } from '@/ui/state/describeError';
import { UploadFailure } from './uploadAttachment';

/** A file that waits to be sent. */
export interface TrayItem {
  file: MessagingPreparedFile;
  /** A missing file was not on the server yet when the app ended, and the device has it no more. */
  state: 'uploading' | 'cancelling' | 'ready' | 'failed' | 'missing';
  /** The server's, once it has given one. */
  attachmentId?: string;
  /** Why it has failed, or waits. */
  error?: string;
  /** The network has broken off what was being done. It goes on by itself. */
  isPaused?: true;
  /** The writer has taken the file out of the message. */
  isUnwanted?: true;
}

interface TrayOptions {
  upload(options: {
    file: MessagingPreparedFile;
    /** Of all files that share the way, this one included. */
    bytesUnderWay: number;
    attachmentId?: string;
    onNamed(attachmentId: string): void;
    signal: AbortSignal;
  }): Promise<MessagingAttachment>;
  /** Takes an upload back that no message will carry. */
  remove(attachmentId: string, key: string): Promise<unknown>;
  onFailure(failure: UploadFailure): void;
  /** Something waits for the network, until `goOn`. */
  onPause(): void;
}

const { maxCount, maxConversationBytes } = MESSAGING_ATTACHMENT_LIMITS;
const GONE = [404, 409, 410];

const totalSize = (files: readonly MessagingPreparedFile[]): number =>
  files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0);

function errorText({ stage, cause }: UploadFailure): string {
  if (stage === 'reconcile') return '上传结果待确认，请重试';
  return describeUnsentError(cause) ?? `上传失败，请重试或移除 · ${stage}`;
}

/**
 * The next try may well go through, when the network is there, or whoever had to sign in again. Elsewhere
 * leads only the sign-in of a WiFi.
 */
const isBrokenOff = ({ stage, cause }: UploadFailure): boolean =>
  stage === 'put-network' ||
  stage === 'put-redirect' ||
  isTemporary(cause) ||
  (isApiError(cause) && cause.status === 401);

/** The files of messages that the server does not have yet. Each is uploaded as soon as it is chosen. */
export function createAttachmentTray({ upload, remove, onFailure, onPause }: TrayOptions) {
  const store = createStore<{ items: TrayItem[] }>(() => ({ items: [] }));
  const running = new Map<string, AbortController>();

  const idOf = ({ file }: TrayItem) => file.clientAttachmentId;
  const find = (id: string) => store.getState().items.find((item) => idOf(item) === id);
  const change = (id: string, change: Partial<TrayItem>) =>
    store.setState(({ items }) => ({
      items: items.map((item) => (idOf(item) === id ? { ...item, ...change } : item)),
    }));

  function pause(id: string) {
    change(id, { error: '等待连接，恢复后继续', isPaused: true });
    onPause();
  }

  function drop(id: string) {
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
    const underWay = store.getState().items.filter((each) => each.state === 'uploading');
    try {
      const attachment = await upload({
        file: item.file,
        bytesUnderWay: totalSize(underWay.map(({ file }) => file)),
        attachmentId: item.attachmentId,
        onNamed(attachmentId) {
          if (!isCurrent()) return;
          change(id, { attachmentId });
          if (find(id)?.isUnwanted) takeBack(id);
        },
        signal: controller.signal,
      });
      if (isCurrent()) change(id, { state: 'ready', attachmentId: attachment.id });
    } catch (error) {
      if (!isCurrent()) return;
      // Nothing is there that could be taken back.
      if (find(id)?.isUnwanted) return drop(id);
      const failure = error instanceof UploadFailure ? error : new UploadFailure('reconcile', error);
      if (isBrokenOff(failure)) return pause(id);
      change(id, { state: 'failed', error: errorText(failure) });
      onFailure(failure);
    } finally {
      if (isCurrent()) running.delete(id);
    }
  }

  async function takeBack(id: string): Promise<void> {
    change(id, { state: 'cancelling', error: undefined, isPaused: undefined, isUnwanted: true });
    const attachmentId = find(id)?.attachmentId;
    if (!attachmentId) {
      // The server may be giving it a name just now, under which it is taken back then.
      if (!running.has(id)) await start(id);
      return;
    }
    running.get(id)?.abort();
    running.delete(id);
    try {
      await remove(attachmentId, id);
      drop(id);
    } catch (error) {
      if (isApiError(error) && GONE.includes(error.status)) drop(id);
      else if (isTemporary(error)) pause(id);
      else change(id, { state: 'failed', error: '服务端清理失败，请重试' });
    }
  }

  return {
    store,

    /** False when they are too many for one message that has `others`, or too large: then none of them stays. */
    add(files: MessagingPreparedFile[], others: readonly TrayItem[] = []): boolean {
      const all = [...others.map(({ file }) => file), ...files];
      if (all.length > maxCount || totalSize(all) > maxConversationBytes) {
        for (const file of files) file.dispose();
        return false;
      }
      store.setState(({ items }) => ({
        items: [...items, ...files.map((file): TrayItem => ({ file, state: 'uploading' }))],
      }));
      for (const { clientAttachmentId } of files) start(clientAttachmentId);
      return true;
    },

    /** Goes on with what was in the tray when the app ended. */
    resume(kept: readonly TrayItem[]): void {
      store.setState(({ items }) => ({ items: [...kept, ...items] }));
      for (const item of kept) {
        if (item.state === 'cancelling') takeBack(idOf(item));
        else if (item.state === 'uploading') start(idOf(item));
      }
    },

    /** Takes up again what the network has broken off. */
    goOn(): void {
      for (const item of store.getState().items) {
        if (!item.isPaused) continue;
        if (item.isUnwanted) takeBack(idOf(item));
        else start(idOf(item));
      }
    },

    retry(id: string): void {
      const item = find(id);
      if (item?.state !== 'failed') return;
      if (item.isUnwanted) takeBack(id);
      else start(id);
    },

    remove(id: string): void {
      const state = find(id)?.state;
      if (state && state !== 'cancelling') takeBack(id);
    },

    /** Waits until its upload has ended, well or not; nothing when it was removed. */
    settled: (id: string): Promise<TrayItem | undefined> =>
      new Promise((resolve) => {
        const look = () => {
          const item = find(id);
          if (item?.state === 'uploading') return;
          unsubscribe();
          resolve(item);
        };
        const unsubscribe = store.subscribe(look);
        look();
      }),

    /** A message has these files now. */
    release(ids: readonly string[]): void {
      for (const id of ids) drop(id);
    },

    /** Nobody will send them any more. */
    clear(): void {
      for (const item of store.getState().items) drop(idOf(item));
    },
  };
}
