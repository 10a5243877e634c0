import { useEffect } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { hasNeverLeft, mayBeDone, TransportError } from '@/core/operations';
import { inTurnWithTabs } from '@/core/platform/otherTabs';
import { type Principal, principalOf } from '@/core/session/principal';
import { untilTheyLeave, whileHere } from '@/core/session/stay';
import type { AuthSession } from '@/core/session/types';
import { within } from '@/core/within';
import type { Draft } from './createDrafts';
import type { Fields, ShownText } from './createFields';
import type { SentText } from './field';
import { type Dated, findArrived, isFromThen, newestIds } from './findArrived';
import { startSendingAgain } from './startSendingAgain';

/** Nothing waits for a device that does not answer. */
const PATIENCE_MS = 1_000;

interface History<Name extends string, Entry> {
  /** As it was read last; undefined when it was not. */
  shown(place: string): readonly Entry[] | undefined;
  /** As it is now; undefined when the server cannot be asked. */
  read(place: string): Promise<readonly Entry[] | undefined>;
  isIt(entry: Entry, draft: Draft<Name>, place: string): boolean;
}

interface OutboxOptions<Name extends string, Result, Entry> {
  fields: Fields<Name>;
  session(): AuthSession;
  /** Waits for what a text cannot go without, such as its files. Rejects when that is not to be had. */
  prepare?(place: string, draft: Draft<Name>): Promise<unknown>;
  /** Rejects unless the server has confirmed it. */
  send(place: string, draft: Draft<Name>): Promise<Result>;
  /**
   * The server has it, as its answer or the history says. The text stays in sight until this has ended, by when the
   * history should show it.
   */
  onSent?(place: string, draft: Draft<Name>): unknown;
  /** The server does not have it. The text waits for a writer who may have left that place. */
  onBack?(place: string): void;
  /**
   * Where a text shows whose answer was lost, oldest first. Where there is none, only the same request again can tell,
   * and its writer is asked for it.
   */
  history?: History<Name, Entry>;
}

/** "back": the server does not have it, and it waits for its writer. "waiting": nobody knows yet. */
export type Delivery<Result> =
  { outcome: 'sent'; result?: Result } | { outcome: 'back' | 'waiting'; error?: unknown };

/** A text on its way, or on its way back. */
export interface OutboxText<Name extends string> extends ShownText<Name> {
  /** It is being sent or looked for, or comes after one that is. Otherwise nobody knows what has become of it. */
  isUnderWay: boolean;
}

/**
 * Sends the texts of fields: from each place in their order, each once the fate of the one before is known. What got no
 * answer is looked for in the history, and again when the network is back.
 */
export function createOutbox<Name extends string, Result, Entry extends Dated = never>({
  fields,
  session,
  prepare,
  send,
  onSent,
  onBack,
  history,
}: OutboxOptions<Name, Result, Entry>) {
  const running = createStore<{ keys: readonly string[] }>(() => ({ keys: [] }));
  const attempts = createStore(() => ({ failures: 0 }));
  /** What the last look at each place has found there, which may not be shown yet. */
  const seen = new Map<string, readonly string[]>();
  /** The last delivery from each place. */
  const lines = new Map<string, Promise<unknown>>();
  const person = () => principalOf(session());
  const onItsWay = (place: string, writer = person()) =>
    fields.field(place, writer).sent.filter(({ standing }) => standing === 'sent');

  async function settle(place: string, draft: Draft<Name>, sender: string) {
    await onSent?.(place, draft);
    fields.forget(place, draft.key, sender);
  }

  function giveBack(place: string, key: string, error: unknown, sender: string): Delivery<Result> {
    // Its writer may have put it away.
    const isWanted = onItsWay(place, sender).some(({ draft }) => draft.key === key);
    fields.comeBack(place, key, error, sender);
    if (isWanted) onBack?.(place);
    return { outcome: 'back', error };
  }

  /** Null after a request without a yes. */
  async function request(
    place: string,
    draft: Draft<Name>,
    sender: string,
  ): Promise<Delivery<Result> | null> {
    try {
      await prepare?.(place, draft);
    } catch (error) {
      return giveBack(place, draft.key, error, sender);
    }
    const before = !history ? [] : (history.shown(place) ?? (await history.read(place)));
    // Without it nobody could tell later whether this has arrived. And it is sent in nobody else's name.
    if (!before || person() !== sender) return { outcome: 'waiting' };
    fields.goOut(place, draft.key, [...newestIds(before), ...(seen.get(place) ?? [])]);
    let result: Result;
    try {
      result = await send(place, draft);
    } catch (error) {
      fields.endTry(place, draft.key, error, sender);
      return null;
    }
    await settle(place, draft, sender);
    return { outcome: 'sent', result };
  }

  function isIn(entries: readonly Entry[] | undefined, place: string, sent: SentText<Name>): boolean {
    const { draft, known } = sent;
    if (!history || !entries || !known) return false;
    const isIt = (entry: Entry) => history.isIt(entry, draft, place) && isFromThen(entry, sent);
    return findArrived(entries, known, isIt) >= 0;
  }

  /** Undefined when the server cannot be asked. */
  async function hasArrived(place: string, key: string): Promise<boolean | undefined> {
    const sent = onItsWay(place).find(({ draft }) => draft.key === key);
    if (!sent || !history) return undefined;
    if (isIn(history.shown(place), place, sent)) return true;
    const now = await history.read(place);
    if (!now) return undefined;
    seen.set(place, newestIds(now));
    return isIn(now, place, sent);
  }

  async function deliver(place: string, key: string): Promise<Delivery<Result>> {
    const sender = person();
    const all = onItsWay(place);
    const sent = all.find(({ draft }) => draft.key === key);
    // One that nobody can look for keeps no other waiting.
    if (!sender || !sent || (history && sent !== all[0])) return { outcome: 'waiting' };
    const delivery = sent.isTried ? null : await request(place, sent.draft, sender);
    if (delivery) return delivery;

    // After a new start of the app nobody remembers what has gone wrong.
    const error = fields.errors.getState()[key] ?? new TransportError('unknown');
    const isKnownToBeLost = !mayBeDone(error) && !(sent.isInDoubt && hasNeverLeft(error));
    const isThere = isKnownToBeLost ? false : await hasArrived(place, key);
    if (isThere === undefined) {
      fields.errors.setState({ [key]: error });
      if (history) attempts.setState(({ failures }) => ({ failures: failures + 1 }));
      return { outcome: 'waiting', error };
    }
    if (isThere) {
      await settle(place, sent.draft, sender);
      return { outcome: 'sent' };
    }
    // What was written after it would arrive without it: it gets a second try by itself.
    if (!isKnownToBeLost && !sent.isInDoubt && onItsWay(place).length > 1) {
      fields.sendAgain(place, key);
      return deliver(place, key);
    }
    return giveBack(place, key, error, sender);
  }

  async function deliverNow(place: string, key: string): Promise<Delivery<Result>> {
    // Another tab of a browser may have sent it meanwhile.
    await within(PATIENCE_MS, fields.load());
    // Nobody stands in line behind somebody who has left.
    return (await untilTheyLeave(deliver(place, key))) ?? { outcome: 'waiting' };
  }

  function queue(place: string, key: string): Promise<Delivery<Result>> {
    running.setState(({ keys }) => ({ keys: [...keys, key] }));
    const delivery = (lines.get(place) ?? Promise.resolve())
      .then(() => inTurnWithTabs(`outbox:${place}`, () => deliverNow(place, key)))
      .finally(() => running.setState(({ keys }) => ({ keys: keys.filter((each) => each !== key) })));
    lines.set(
      place,
      delivery.catch(() => {}),
    );
    return delivery;
  }

  async function goOn(): Promise<void> {
    await fields.load();
    if (!person()) return;
    const places = fields.placesOfSent();
    const deliveries = places.flatMap((place) => onItsWay(place).map(({ draft }) => queue(place, draft.key)));
    const ends = await Promise.all(deliveries);
    if (ends.every(({ outcome }) => outcome !== 'waiting')) attempts.setState({ failures: 0 });
  }

  let watched: AuthSession | undefined;
  let stopWatching = () => {};
  function start() {
    if (watched === session()) return;
    stopWatching();
    watched = session();
    stopWatching = startSendingAgain(watched, [{ attempts, sendAgain: goOn }]);
  }

  function again(place: string, key: string): Promise<Delivery<Result>> {
    fields.sendAgain(place, key);
    return whileHere(queue(place, key));
  }

  return {
    goOn,
    /** Goes on by itself with what waits. It begins with the first use of a field at the latest. */
    start,

    /** Sends what stands in the field, and empties it. */
    async send(place: string): Promise<Delivery<Result> | null> {
      start();
      const sent = fields.sendOut(place);
      return sent ? whileHere(queue(place, sent.draft.key)) : null;
    },
    /** Sends what stands in no field, such as a recording. */
    async sendBeside(place: string, texts: Record<Name, string>): Promise<Delivery<Result>> {
      start();
      return whileHere(queue(place, fields.sendBeside(place, texts).draft.key));
    },
    /** Sends again what has not got through, or of which nobody knows. */
    again,

    /**
     * What stands in a field, and what was sent from there and is not settled. What shows in `entries` of the history
     * already is left out.
     */
    useField(reader: Principal, place: string, entries?: readonly Entry[]) {
      useEffect(start);
      const { keys } = useStore(running);
      const { draft, error, sent } = fields.useField(reader, place);
      const shown = sent.filter((each) => each.standing !== 'field' && !isIn(entries, place, each));
      return {
        draft,
        /** Why what stands in the field has come back. */
        error,
        sent: shown.map(
          (each): OutboxText<Name> => ({
            ...each,
            isUnderWay: each.standing === 'sent' && (!each.isTried || keys.includes(each.draft.key)),
          }),
        ),
        again: (key: string) => again(place, key),
        takeIn: (key: string) => fields.takeIn(place, key),
        putAway: (key: string) => fields.forget(place, key),
      };
    },
  };
}
