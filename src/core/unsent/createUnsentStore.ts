import { createStore } from 'zustand/vanilla';
import { isRecord } from '@/core/isRecord';
import { isRefusal, mayBeDone } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { untilTheyLeave, whileHere } from '@/core/session/stay';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';

/** Something that a person chose, until the server has confirmed it. */
export interface Unsent<Value> {
  /** What it is about. A later value about the same takes its place. */
  id: string;
  /** Whose it is. Missing until the server has named the person who is signed in. */
  userId?: string;
  value: Value;
  /** The idempotency key of its next try. */
  key: string;
  /** Epoch milliseconds. */
  changedAt: number;
  /** An earlier try may have been done, and the server says to this one what it said to that. */
  isRepeat?: boolean;
}

export interface UnsentOutcome {
  /** "waiting": there is no definite answer yet. */
  outcome: 'sent' | 'waiting' | 'refused';
  /** Why it is not sent. */
  error?: unknown;
}

export interface UnsentStoreOptions<Value> {
  /** Names the kind on the device. */
  name: string;
  /** Reads a value that the device has kept; null leaves it out. */
  read(stored: unknown): Value | null;
  /** Makes one value of two about the same. */
  join(earlier: Value, later: Value): Value;
  /** Who is signed in; null for nobody, undefined for somebody whom the server has not named yet. */
  person(): string | null | undefined;
  /**
   * Rejects unless the server has confirmed the value. Requests are made in the name of whoever is signed in, so one
   * that follows another first asks whether that is still the same person.
   */
  send(entry: Unsent<Value>, isStillTheirs: () => boolean): Promise<unknown>;
}

export type UnsentStore<Value> = ReturnType<typeof createUnsentStore<Value>>;

/** What of it all is this person's. */
export const unsentOf = <Value>(entries: readonly Unsent<Value>[], person: string | null | undefined) =>
  entries.filter(({ userId }) => person !== null && (userId === undefined || userId === person));

/**
 * Keeps what a person chose, over restarts too, until the server has said yes or no to it. It waits for its person when
 * another one signs in.
 */
export function createUnsentStore<Value>({ name, read, join, person, send }: UnsentStoreOptions<Value>) {
  type Entries = Unsent<Value>[];

  function readEntry(stored: unknown): Entries {
    if (!isRecord(stored) || typeof stored.id !== 'string' || typeof stored.key !== 'string') return [];
    const value = read(stored.value);
    return value === null ? [] : [{ ...(stored as unknown as Unsent<Value>), value }];
  }

  const record = createDeviceRecord<Entries>({
    key: `${DEVICE_KEYS.unsent}:${name}`,
    empty: [],
    read: (stored) => (Array.isArray(stored) ? stored.flatMap(readEntry) : []),
  });
  whenPersonLeaves({
    after(userId, { isGone }) {
      if (isGone) return record.change((entries) => entries.filter((entry) => entry.userId !== userId));
    },
  });
  /** How many attempts have ended without an answer since the last one that had one. */
  const attempts = createStore(() => ({ failures: 0 }));
  let lastSend: Promise<unknown> = Promise.resolve();

  const own = () => unsentOf(record.getState().value, person());

  /** The entry as it was sent; a newer value about the same has another key and stays. */
  const settle = (sent: Unsent<Value>, outcome: Entries) =>
    record.change((entries) => entries.flatMap((entry) => (entry.key === sent.key ? outcome : [entry])));

  async function sendOne(id: string, sender: string | null | undefined): Promise<UnsentOutcome> {
    await record.load();
    if (!sender || person() !== sender) return { outcome: 'waiting' };
    const entry = own().find((one) => one.id === id);
    // The value went along with the one before.
    if (!entry) return { outcome: 'sent' };
    // Nobody stands in line behind somebody who has left.
    return (await untilTheyLeave(deliver(entry, sender))) ?? { outcome: 'waiting' };
  }

  async function deliver(entry: Unsent<Value>, sender: string): Promise<UnsentOutcome> {
    try {
      await send(entry, () => person() === sender);
    } catch (error) {
      if (isRefusal(error)) {
        settle(entry, []);
        return { outcome: 'refused', error };
      }
      if (mayBeDone(error)) settle(entry, [{ ...entry, isRepeat: true }]);
      attempts.setState(({ failures }) => ({ failures: failures + 1 }));
      return { outcome: 'waiting', error };
    }
    settle(entry, []);
    attempts.setState({ failures: 0 });
    return { outcome: 'sent' };
  }

  /** One after the other, in the order in which they were chosen. */
  function queue(id: string): Promise<UnsentOutcome> {
    const sender = person();
    const outcome = lastSend.then(() => sendOne(id, sender));
    lastSend = outcome;
    return outcome;
  }

  function hold(id: string, value: Value): void {
    const userId = person();
    if (userId === null) return;
    const fresh = { id, userId, key: newIdempotencyKey(), changedAt: Date.now() };
    record.change((entries) => {
      const earlier = unsentOf(entries, userId).find((entry) => entry.id === id);
      const next = earlier ? join(earlier.value, value) : value;
      if (earlier && JSON.stringify(earlier.value) === JSON.stringify(next)) return entries;
      return [...entries.filter((entry) => entry !== earlier), { ...fresh, value: next }];
    });
  }

  return {
    record,
    attempts,

    /** Keeps the value for the next time that anything is sent. */
    hold,

    /**
     * Keeps the value and sends it. The same value again is the same request again. Never rejects; while nobody is
     * signed in, nothing is kept.
     */
    async keep(id: string, value: Value): Promise<UnsentOutcome> {
      if (person() === null) return { outcome: 'refused' };
      hold(id, value);
      return whileHere(queue(id));
    },

    /** Tries everything again that waits for an answer to its person. */
    async sendAgain(): Promise<void> {
      await record.load();
      if (person() === null) {
        // Whoever was not named has signed out, and the next one is somebody else.
        record.change((entries) =>
          entries.every(({ userId }) => userId) ? entries : entries.filter(({ userId }) => userId),
        );
      }
      await Promise.all(own().map(({ id }) => queue(id)));
    },
  };
}
