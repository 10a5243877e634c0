import { useMemo } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { isRecord } from '@/core/isRecord';
import { keepsKey, serverClock } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import type { Principal } from '@/core/session/principal';
import { createDrafts, type Draft, type DraftsOptions } from './createDrafts';
import {
  comeBack,
  endTry,
  type Field,
  forget,
  goOut,
  type SentText,
  sendAgain,
  sendOut,
  takeIn,
} from './field';

/** A sent text as it is shown. */
export interface ShownText<Name extends string> extends SentText<Name> {
  /** Why it has no answer, or the wrong one, since the app was started. */
  error: unknown;
}

/** What the device has kept may be damaged. */
function readSent<Name extends string>(kept: Draft<'sent'> | undefined): readonly SentText<Name>[] {
  try {
    const texts: unknown = JSON.parse(kept?.sent || '[]');
    return Array.isArray(texts) ? texts.filter((each) => isRecord(each) && isRecord(each.draft)) : [];
  } catch {
    return [];
  }
}

/**
 * Fields whose texts are sent, by their places: a conversation, a page. What is sent leaves its field and
 * waits beside it with its key, over restarts too, until it is known what has become of it. `field.ts` has
 * the rules.
 */
export function createFields<Name extends string>(options: DraftsOptions<Name>) {
  const drafts = createDrafts(options);
  /** What was sent from each place, as JSON. */
  const sentTexts = createDrafts({ ...options, key: `${options.key}:sent`, texts: ['sent'] });
  const errors = createStore<Readonly<Record<string, unknown>>>(() => ({}));

  const get = (place: string, writer = options.person()): Field<Name> => ({
    draft: drafts.get(place, writer),
    sent: readSent(sentTexts.get(place, writer)),
  });

  /** What changes after a wait names its writer, who may be away by then. */
  function changeField(
    place: string,
    next: (field: Field<Name>) => Field<Name>,
    writer = options.person(),
  ): Field<Name> {
    const before = get(place, writer);
    const after = next(before);
    if (after.draft !== before.draft) drafts.replace(place, () => after.draft ?? null, writer);
    if (after.sent !== before.sent) {
      const sent = after.sent.length > 0 ? { sent: JSON.stringify(after.sent) } : null;
      sentTexts.write(place, sent, writer);
    }
    return after;
  }

  const noteError = (key: string, error: unknown) => errors.setState({ [key]: error });

  function sendBeside(place: string, texts: Record<Name, string>, writer?: Principal): SentText<Name> {
    const draft = { ...texts, key: newIdempotencyKey() };
    const fresh: SentText<Name> = { draft, standing: 'sent', known: null, isTried: false };
    changeField(place, (field) => ({ ...field, sent: [...field.sent, fresh] }), writer);
    return fresh;
  }

  return {
    ...drafts,
    field: get,
    errors,
    load: () => Promise.all([drafts.load(), sentTexts.load()]),
    forgetAll() {
      drafts.forgetAll();
      sentTexts.forgetAll();
    },
    /** Where something was sent from that is not settled. */
    placesOfSent: sentTexts.abouts,

    /** Takes the text out of its field to be sent. */
    sendOut: (place: string): SentText<Name> | undefined => {
      const { sent } = get(place);
      const after = changeField(place, sendOut).sent;
      return after === sent ? undefined : after.at(-1);
    },
    /** The same for what stands in no field, such as a recording. */
    sendBeside,
    /** Puts a text into an empty field. In one that is in use, it waits above it. */
    offer(place: string, texts: Record<Name, string>, writer?: Principal): void {
      const { key } = sendBeside(place, texts, writer).draft;
      changeField(place, (field) => comeBack(field, key, key), writer);
    },
    goOut: (place: string, key: string, known: readonly string[]) =>
      changeField(place, (field) => goOut(field, key, known, serverClock.moment())),
    /** Its request has ended without a yes. */
    endTry(place: string, key: string, error: unknown, writer?: Principal): void {
      noteError(key, error);
      changeField(place, (field) => endTry(field, key, serverClock.moment()), writer);
    },
    /** The server does not have it. */
    comeBack(place: string, key: string, error: unknown, writer?: Principal): void {
      const next = keepsKey(error) ? key : newIdempotencyKey();
      noteError(next, error);
      changeField(place, (field) => comeBack(field, key, next), writer);
    },
    sendAgain: (place: string, key: string) => changeField(place, (field) => sendAgain(field, key)),
    takeIn: (place: string, key: string) => changeField(place, (field) => takeIn(field, key)),
    /** The server has it, or its writer does not want it any more. */
    forget: (place: string, key: string, writer?: Principal) =>
      changeField(place, (field) => forget(field, key), writer),
    changeField,

    useField(reader: Principal, place: string) {
      const draft = drafts.useDraft(reader, place);
      const kept = sentTexts.useDraft(reader, place);
      const known = useStore(errors);
      const sent = useMemo(
        () =>
          readSent<Name>(kept).map((each): ShownText<Name> => ({ ...each, error: known[each.draft.key] })),
        [kept, known],
      );
      return { draft, sent, error: draft && known[draft.key] };
    },
  };
}

export type Fields<Name extends string> = ReturnType<typeof createFields<Name>>;
