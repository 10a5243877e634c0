import { useEffect } from 'react';
import { useStore } from 'zustand';
import { isRecord } from '@/core/isRecord';
import { keepsKey } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import type { DraftKey } from '@/core/storage/keys';
import { draftsKeptStore } from './draftsKeptStore';

/**
 * What is being written, and the idempotency key with which it is sent: the same until it says something else, or the
 * server has said no to it.
 */
export type Draft<Name extends string> = Record<Name, string> & { key: string };

type Person = string | null | undefined;

/** By what they are for. */
type ByPlace<Name extends string> = Record<string, Draft<Name>>;

interface Drafts<Name extends string> {
  userId: string | null;
  /** What that person is writing, who may be away since the server has ended their session. */
  drafts: ByPlace<Name>;
  /** What was written with nobody signed in. It is theirs who signs in next. */
  early: ByPlace<Name>;
}

export interface DraftsOptions<Name extends string> {
  key: DraftKey;
  /** The names of the texts that one draft has. */
  texts: readonly Name[];
  /** Who is signed in. */
  person(): Person;
  /** One can write there before signing in. */
  isOpenToAll?: boolean;
}

/** Whoever is not named yet may be the one who has written it. */
const belongsTo = (person: Person, owner: string | null) => !person || !owner || person === owner;

/** What stays of stored drafts when their person has left, and somebody else has come. */
export const withoutOwner = (stored: unknown): unknown =>
  isRecord(stored) && isRecord(stored.early) && Object.keys(stored.early).length > 0
    ? { early: stored.early }
    : null;

/**
 * Keeps the texts of a form until they are saved, also when it is left or the app ends. They go with their
 * person. While somebody is away whose session the server has ended, nobody reads theirs or writes over them.
 */
export function createDrafts<Name extends string>({
  key,
  texts,
  person,
  isOpenToAll = false,
}: DraftsOptions<Name>) {
  const nothing: Drafts<Name> = { userId: null, drafts: {}, early: {} };
  /** A draft of an older version may lack a text. */
  function readDraft(value: unknown): Draft<Name> | null {
    if (!isRecord(value) || typeof value.key !== 'string') return null;
    const read = texts.map((name) => [name, typeof value[name] === 'string' ? value[name] : '']);
    return { ...Object.fromEntries(read), key: value.key };
  }

  const readPlaces = (stored: unknown): ByPlace<Name> =>
    Object.fromEntries(
      Object.entries(isRecord(stored) ? stored : {}).flatMap(([about, value]) => {
        const draft = readDraft(value);
        return draft ? [[about, draft]] : [];
      }),
    );

  const record = createDeviceRecord<Drafts<Name>>({
    key,
    empty: nothing,
    onWrite: (isKept) => draftsKeptStore.setState({ isKept }),
    read(stored) {
      if (!isRecord(stored)) return nothing;
      const userId = typeof stored.userId === 'string' ? stored.userId : null;
      return { userId, drafts: readPlaces(stored.drafts), early: readPlaces(stored.early) };
    },
  });

  const forgetAll = () => record.change(() => nothing);

  whenPersonLeaves({
    after(userId, { lapsed, isReplaced }) {
      if (isReplaced) return record.change(({ early }) => ({ ...nothing, early }));
      if (!lapsed) return forgetAll();
      return record.change((now) => {
        const { drafts, early } = now;
        // In another tab of the browser somebody else may be writing by now.
        if (!belongsTo(userId, now.userId)) return now;
        // Or they were removed there, and nothing brings them back.
        if (now.userId === userId && Object.keys(early).length === 0) return now;
        return { userId, drafts: { ...drafts, ...early }, early: {} };
      });
    },
  });

  const draftOf = ({ userId, drafts, early }: Drafts<Name>, reader: Person, about: string) => {
    const isTheirs = reader !== null && belongsTo(reader, userId);
    return early[about] ?? (isTheirs ? drafts[about] : undefined);
  };
  const get = (about: string, reader = person()) => draftOf(record.getState().value, reader, about);

  /** `next` makes a draft of the last one, or forgets it. Its writer may be away by now. */
  function replace(
    about: string,
    next: (draft: Draft<Name> | undefined) => Draft<Name> | null,
    writer = person(),
  ): void {
    const present = person();
    const put = (drafts: ByPlace<Name>, former = drafts[about]): ByPlace<Name> => {
      const { [about]: _, ...others } = drafts;
      const draft = next(former);
      return draft ? { ...others, [about]: draft } : others;
    };
    record.change((now) => {
      if (writer === null && isOpenToAll) return { ...now, early: put(now.early) };
      const owner = present === null ? now.userId : (present ?? '');
      // Whoever has left gets nothing back.
      if (owner === null || !belongsTo(writer, owner)) return now;
      const drafts = belongsTo(writer, now.userId) ? now.drafts : {};
      const { [about]: before, ...early } = now.early;
      return { userId: writer || now.userId, drafts: put(drafts, before), early };
    });
  }

  function change(
    about: string,
    next: (draft: Draft<Name> | undefined) => Record<Name, string> | null,
    writer = person(),
  ): void {
    const withKey = (former: Draft<Name> | undefined) => {
      const written = next(former);
      const isSame = former && written && texts.every((name) => former[name].trim() === written[name].trim());
      return written && { ...written, key: isSame ? former.key : newIdempotencyKey() };
    };
    replace(about, withKey, writer);
  }

  const isStill = (about: string, draft: Draft<Name>, writer = person()) =>
    get(about, writer)?.key === draft.key;

  return {
    load: record.load,
    get,
    change,
    replace,
    forgetAll,

    /** What this person has drafts about. */
    abouts: (): string[] => {
      const { userId, drafts, early } = record.getState().value;
      return Object.keys(person() !== null && belongsTo(person(), userId) ? { ...drafts, ...early } : early);
    },

    /** Null forgets the draft. What is written after a wait names its writer, who may be away by then. */
    write: (about: string, written: Record<Name, string> | null, writer?: Person) =>
      change(about, () => written, writer),

    /** What this person has written so far and not saved. */
    useDraft(reader: Person, about: string): Draft<Name> | undefined {
      useEffect(() => {
        record.load();
      }, [record.load]);
      return useStore(record, ({ value }) => draftOf(value, reader, about));
    },

    /** Whether nothing else was written since. */
    isStill: (about: string, draft: Draft<Name>): boolean => isStill(about, draft),

    /** Sends a draft under its key. Once the server has it, it is forgotten, and what was written meanwhile stays. */
    async send<Result>(
      about: string,
      draft: Draft<Name>,
      request: (key: string) => Promise<Result>,
    ): Promise<Result> {
      const writer = person();
      try {
        const result = await request(draft.key);
        if (isStill(about, draft, writer)) change(about, () => null, writer);
        return result;
      } catch (error) {
        if (!keepsKey(error) && isStill(about, draft, writer)) {
          replace(about, (now) => (now ? { ...now, key: newIdempotencyKey() } : null), writer);
        }
        throw error;
      }
    },
  };
}
