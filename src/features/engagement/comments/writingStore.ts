import { createStore } from 'zustand/vanilla';
import { encodePageRef, type PageRef } from '@/core/content/pageRef';
import type { PublicComment } from '@/core/contract/records/engagement';
import { createContentKey } from '@/core/operations/idempotencyKey';
import { whenPersonLeaves } from '@/core/session/personSteps';
import { createComment, updateComment } from './commentWrites';

/** What somebody is writing under a page. */
export interface Writing {
  text: string;
  /** The comment that is answered or changed; null for a comment of its own. */
  about: { kind: 'reply' | 'edit'; comment: PublicComment } | null;
  /** What was being written before a comment was changed. */
  aside: string;
  /** Names what is sent: the same text again is the same request again. */
  keyOf: ReturnType<typeof createContentKey>;
}

const blank = (text = ''): Writing => ({ text, about: null, aside: '', keyOf: createContentKey() });
const NOTHING = blank();

/** By page. It outlives the sheet in which it is written, and goes with its person. */
export const writingStore = createStore<Readonly<Record<string, Writing>>>(() => ({}));

whenPersonLeaves({
  after(_userId, { lapsed }) {
    if (!lapsed) writingStore.setState({}, true);
  },
});

export const writingIn = (writings: Readonly<Record<string, Writing>>, page: PageRef): Writing =>
  writings[encodePageRef(page)] ?? NOTHING;

const change = (page: PageRef, next: (writing: Writing) => Writing) =>
  writingStore.setState((writings) => ({ [encodePageRef(page)]: next(writingIn(writings, page)) }));

export const writeText = (page: PageRef, text: string) => change(page, (writing) => ({ ...writing, text }));

/** Longer ones are cut: a comment has no room for half a page. */
const MAX_QUOTE = 200;

/** Puts words of the page under what is already written. */
export const addQuote = (page: PageRef, words: string) =>
  change(page, (writing) => {
    const quote = words.trim();
    const shown = quote.length > MAX_QUOTE ? `${quote.slice(0, MAX_QUOTE)}…` : quote;
    return { ...writing, text: `${writing.text.trim()}\n「${shown}」\n`.trimStart() };
  });

/** What was already typed becomes the answer. */
export const beginReply = (page: PageRef, comment: PublicComment) =>
  change(page, ({ text, about, aside }) => ({
    ...blank(about?.kind === 'edit' ? aside : text),
    about: { kind: 'reply', comment },
  }));

export const beginEdit = (page: PageRef, comment: PublicComment) =>
  change(page, ({ text, about, aside }) => ({
    ...blank(comment.body),
    about: { kind: 'edit', comment },
    aside: about?.kind === 'edit' ? aside : text,
  }));

/** Goes back to a comment of its own. Nothing that was typed for one is lost. */
export const leaveComment = (page: PageRef) =>
  change(page, ({ text, about, aside }) => blank(about?.kind === 'edit' ? aside : text));

/** Sends what is written. What is typed meanwhile stays, and so does the text when it was not taken. */
export async function sendWriting(page: PageRef): Promise<PublicComment> {
  const { text, about, keyOf } = writingIn(writingStore.getState(), page);
  const body = text.trim();
  const parentId = about?.comment.id ?? null;
  const sent =
    about?.kind === 'edit'
      ? await updateComment(about.comment.id, body)
      : await createComment(page, { body, parentId }, keyOf({ body, parentId }));
  change(page, (now) => {
    const isSame = now.text.trim() === body && now.about === about;
    return isSame ? blank(now.aside) : { ...now, keyOf: createContentKey() };
  });
  return sent;
}
