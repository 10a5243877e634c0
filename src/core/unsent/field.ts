import type { Moment } from '@/core/operations';
import type { Draft } from './createDrafts';

/** A text that has left its field, until it is known what has become of it. */
export interface SentText<Name extends string> {
  draft: Draft<Name>;
  /**
   * "sent": nobody knows yet whether the server has it. "above": it has not got through, and waits above the field.
   * "field": it has not got through, and stands in the field again.
   */
  standing: 'sent' | 'above' | 'field';
  /** What was there when it first went out, for `findArrived`; null before that. */
  known: readonly string[] | null;
  /** When that was. */
  since?: Moment;
  /** When its last request had ended without a yes; missing while one may be under way. */
  until?: Moment;
  /** A request has gone out, and may have arrived. */
  isTried: boolean;
  /** So may an earlier one, whatever becomes of the next. */
  isInDoubt?: boolean;
}

/** What somebody writes in one place, and what they have sent from there. Oldest first. */
export interface Field<Name extends string> {
  draft: Draft<Name> | undefined;
  sent: readonly SentText<Name>[];
}

// Nobody but the writer changes a field in use: an input method loses or doubles the open word of a text that
// is changed under it.

const isEmpty = <Name extends string>(draft: Draft<Name> | undefined): boolean => {
  const { key: _key, ...texts } = draft ?? { key: '' };
  return Object.values<string>(texts).every((text) => !text.trim());
};

const named =
  (wanted: string) =>
  ({ draft: { key } }: SentText<string>): boolean =>
    key === wanted;

/** The text leaves the field, which stays open for the next one. */
export function sendOut<Name extends string>({ draft, sent }: Field<Name>): Field<Name> {
  if (!draft || isEmpty(draft)) return { draft, sent };
  const earlier = sent.find(named(draft.key));
  const others = sent.filter((each) => each.standing !== 'field' && each !== earlier);
  const { known = null, since } = earlier ?? {};
  return { draft: undefined, sent: [...others, { draft, standing: 'sent', known, since, isTried: false }] };
}

/** A request goes out for it now. `known` is what is there before. */
export const goOut = <Name extends string>(
  { draft, sent }: Field<Name>,
  key: string,
  known: readonly string[],
  now: Moment,
): Field<Name> => ({
  draft,
  sent: sent.map((each) =>
    named(key)(each)
      ? { ...each, ...(each.known ? {} : { known, since: now }), until: undefined, isTried: true }
      : each,
  ),
});

/** The request has ended without a yes. */
export const endTry = <Name extends string>(
  { draft, sent }: Field<Name>,
  key: string,
  now: Moment,
): Field<Name> => ({
  draft,
  sent: sent.map((each) => (named(key)(each) ? { ...each, until: now } : each)),
});

/** What has not got through returns by itself only into an empty field. `key` is that of its next try. */
export function comeBack<Name extends string>(field: Field<Name>, sentKey: string, key: string): Field<Name> {
  const lost = field.sent.find(named(sentKey));
  if (lost?.standing !== 'sent') return field;
  const draft = { ...lost.draft, key };
  const isFree = isEmpty(field.draft);
  const back = { ...lost, draft, standing: isFree ? 'field' : 'above' } as const;
  return {
    draft: isFree ? draft : field.draft,
    sent: field.sent.map((each) => (each === lost ? back : each)),
  };
}

/** A press on what stands above the field brings it back. What is typed there takes its place. */
export function takeIn<Name extends string>({ draft, sent }: Field<Name>, key: string): Field<Name> {
  const wanted = sent.find(named(key));
  if (wanted?.standing !== 'above') return { draft, sent };
  const typed = draft && !isEmpty(draft) ? draft : undefined;
  const put = typed && {
    ...(sent.find(named(typed.key)) ?? { known: null, isTried: false }),
    draft: typed,
    standing: 'above' as const,
  };
  const others = sent.filter((each) => each.standing !== 'field');
  return {
    draft: wanted.draft,
    sent: others.flatMap((each): SentText<Name>[] =>
      each === wanted ? [{ ...wanted, standing: 'field' }, ...(put ? [put] : [])] : [each],
    ),
  };
}

/** A press on what stands above the field sends it again, after all that is on its way. */
export function sendAgain<Name extends string>({ draft, sent }: Field<Name>, key: string): Field<Name> {
  const wanted = sent.find(named(key));
  if (!wanted) return { draft, sent };
  const isInDoubt = wanted.standing === 'sent';
  const again: SentText<Name> = { ...wanted, standing: 'sent', isTried: false, isInDoubt };
  // One whose fate is open keeps its place before the others.
  if (isInDoubt) return { draft, sent: sent.map((each) => (each === wanted ? again : each)) };
  return { draft, sent: [...sent.filter((each) => each !== wanted), again] };
}

/** The server has it, or its writer has put it away. */
export const forget = <Name extends string>({ draft, sent }: Field<Name>, key: string): Field<Name> => ({
  draft,
  sent: sent.filter((each) => !named(key)(each)),
});
