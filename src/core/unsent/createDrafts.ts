import { useEffect } from 'react';
import { useStore } from 'zustand';
import { isRecord } from '@/core/isRecord';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import type { DeviceKey } from '@/core/storage/keys';

/** What is being written, and the idempotency key with which it is sent: the same until it says something else. */
export type Draft<Name extends string> = Record<Name, string> & { key: string };

/** What one person is writing, by what it is for. */
interface Drafts<Name extends string> {
  userId: string | null;
  drafts: Record<string, Draft<Name>>;
}

interface DraftsOptions<Name extends string> {
  key: DeviceKey;
  /** The names of the texts that one draft has. */
  texts: readonly Name[];
  /** Who is signed in. */
  person(): string | null | undefined;
}

/** Keeps the texts of a form until they are saved, also when it is left or the app ends. They go with their person. */
export function createDrafts<Name extends string>({ key, texts, person }: DraftsOptions<Name>) {
  const nothing: Drafts<Name> = { userId: null, drafts: {} };
  const isDraft = (value: unknown): value is Draft<Name> =>
    isRecord(value) && ['key', ...texts].every((name) => typeof value[name] === 'string');

  const record = createDeviceRecord<Drafts<Name>>({
    key,
    empty: nothing,
    read(stored) {
      if (!isRecord(stored) || typeof stored.userId !== 'string' || !isRecord(stored.drafts)) return nothing;
      const drafts = Object.entries(stored.drafts).filter((entry): entry is [string, Draft<Name>] =>
        isDraft(entry[1]),
      );
      return { userId: stored.userId, drafts: Object.fromEntries(drafts) };
    },
  });

  whenPersonLeaves({
    after(_userId, { lapsed }) {
      if (!lapsed) return record.change(() => nothing);
    },
  });

  return {
    /** Null forgets the draft. */
    write(about: string, written: Record<Name, string> | null): void {
      const userId = person();
      if (!userId) return;
      record.change((now) => {
        const { [about]: former, ...others } = now.userId === userId ? now.drafts : {};
        if (written === null) return { userId, drafts: others };
        const isSame = former && texts.every((name) => former[name].trim() === written[name].trim());
        const draft = { ...written, key: isSame ? former.key : newIdempotencyKey() };
        return { userId, drafts: { ...others, [about]: draft } };
      });
    },

    /** What this person, who is signed in, has written so far and not saved. */
    useDraft(userId: string, about: string): Draft<Name> | undefined {
      useEffect(() => {
        record.load();
      }, [record.load]);
      return useStore(record, ({ value }) => (value.userId === userId ? value.drafts[about] : undefined));
    },

    /** Whether nothing else was written since. */
    isStill: (about: string, draft: Draft<Name>): boolean =>
      record.getState().value.drafts[about]?.key === draft.key,
  };
}
