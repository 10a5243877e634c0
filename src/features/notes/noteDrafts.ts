import { useEffect } from 'react';
import { useStore } from 'zustand';
import { isRecord } from '@/core/isRecord';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { services } from '@/core/services';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { principalOf } from '@/core/session/principal';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';

interface Draft {
  text: string;
  /** The idempotency key with which it is sent, the same until it says something else. */
  key: string;
}

/** What one person is writing, by what it is for. */
interface Drafts {
  userId: string | null;
  drafts: Record<string, Draft>;
}

/** Among the drafts, the one that will be a note; the others are remarks on the notes with their ids. */
export const NEW_NOTE = 'new';
const NOTHING: Drafts = { userId: null, drafts: {} };

const isDraft = (value: unknown): value is Draft =>
  isRecord(value) && typeof value.text === 'string' && typeof value.key === 'string';

const record = createDeviceRecord<Drafts>({
  key: DEVICE_KEYS.noteDrafts,
  empty: NOTHING,
  read(stored) {
    if (!isRecord(stored) || typeof stored.userId !== 'string' || !isRecord(stored.drafts)) return NOTHING;
    const drafts = Object.entries(stored.drafts).filter((entry): entry is [string, Draft] =>
      isDraft(entry[1]),
    );
    return { userId: stored.userId, drafts: Object.fromEntries(drafts) };
  },
});

whenPersonLeaves({
  after(_userId, { lapsed }) {
    if (!lapsed) return record.change(() => NOTHING);
  },
});

/** Null forgets the draft. */
export function writeDraft(about: string, text: string | null): void {
  const userId = principalOf(services().session);
  if (!userId) return;
  record.change((now) => {
    const { [about]: former, ...others } = now.userId === userId ? now.drafts : {};
    if (text === null) return { userId, drafts: others };
    const isSame = former?.text.trim() === text.trim();
    const key = isSame && former ? former.key : newIdempotencyKey();
    return { userId, drafts: { ...others, [about]: { text, key } } };
  });
}

/** What the person who is signed in has written so far and not saved. */
export function useDraft(userId: string, about: string): Draft | undefined {
  useEffect(() => {
    record.load();
  }, []);
  return useStore(record, ({ value }) => (value.userId === userId ? value.drafts[about] : undefined));
}

/** Whether nothing else was written since. */
export const isDraftStill = (about: string, { key }: Draft): boolean =>
  record.getState().value.drafts[about]?.key === key;
