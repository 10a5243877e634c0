import { createHash, createHmac, randomBytes } from 'node:crypto';
import { unicodeScalarLength } from '@/core/content/unicodeLength';
import { type PageRef, pageRefKey } from '@/core/contract/pageRef';
import type { CaptureDescriptor } from '@/core/contract/records/documents';
import type { PageCaptureLocator, SelectionExcerptRequest } from '@/core/contract/records/notes';
import { foldHorizontalWhitespaceScalars } from '@/features/reader/engine/plainText';
import type { Account } from '../accounts';
import { defineArea, defineState } from '../area';
import { HttpProblem } from '../problems';
import type { State } from '../state';

/** A text from which users may save excerpts, and which part of its book it is. */
interface QuotableText
  extends Pick<PageCaptureLocator, 'pageRef' | 'variantKey' | 'chapterKey' | 'sectionKey'> {
  title: string;
  text: string;
  contentLocale: string;
}

interface Context {
  state: State;
  account: Account;
  now: number;
}

const MAX_SELECTION = 2000;
const supported = (maxScalars: number) => ({ state: 'supported', maxScalars, reason: null });

const captures = defineState(() => ({
  secret: randomBytes(32),
  lifeSeconds: 15 * 60,
  /** How often each page was revised, by page key. */
  revisions: new Map<string, number>(),
  recalled: new Set<string>(),
  /** The latest version of every text that was sent to a client. */
  texts: new Map<string, QuotableText>(),
}));

type Locator = Omit<
  PageCaptureLocator,
  'schemaVersion' | 'captureRevision' | 'captureProof' | 'projectionVersion'
>;

const keyOf = ({ pageRef, contentLocale, variantKey = '', chapterKey = '', sectionKey = '' }: Locator) =>
  [pageRefKey(pageRef), contentLocale, variantKey, chapterKey, sectionKey].join('\n');
const revisionOf = (text: string) => createHash('sha256').update(text).digest('hex');

/** The signature is valid for one user, one text and a limited time. */
function sign({ state, account }: Context, locator: Locator, revision: string, expiresAt: number): string {
  const signature = createHmac('sha256', captures(state).secret)
    .update([account.id, keyOf(locator), revision, expiresAt].join('\n'))
    .digest('base64url');
  return `${expiresAt}.${signature}`;
}

/** The current text of a page. `revisePage` changes it. */
export function revisedText(state: State, pageRef: PageRef, text: string): string {
  const revisions = captures(state).revisions.get(pageRefKey(pageRef)) ?? 0;
  return revisions === 0 ? text : `（第 ${revisions + 1} 版，改正了几处听写的错字。）\n\n${text}`;
}

/** Allows the user to save excerpts of exactly this text for a limited time. */
export function captureOf(context: Context, source: QuotableText): CaptureDescriptor {
  const { texts, recalled, lifeSeconds } = captures(context.state);
  if (recalled.has(pageRefKey(source.pageRef))) {
    return { state: 'not_saveable', descriptor: null, reason: 'recalled' };
  }
  texts.set(keyOf(source), source);
  const expiresAt = context.now + lifeSeconds * 1000;
  const captureRevision = revisionOf(source.text);
  return {
    state: 'saveable',
    descriptor: {
      schemaVersion: 'capture-descriptor-v1',
      captureRevision,
      captureProof: sign(context, source, captureRevision, expiresAt),
      captureProofExpiresAt: new Date(expiresAt).toISOString(),
      projectionVersion: 'plain-text-v1',
      contentLocale: source.contentLocale,
      modes: {
        selection: supported(MAX_SELECTION),
        wholeBlock: supported(MAX_SELECTION),
        wholeSource: supported(20_000),
      },
    },
  };
}

/** Returns the text that contains the excerpt. Throws if it does not contain it at the given position. */
export function findExcerpt(context: Context, { source, selector }: SelectionExcerptRequest): QuotableText {
  const { texts, recalled } = captures(context.state);
  const { captureRevision, captureProof } = source;
  const expiresAt = Number.parseInt(captureProof, 10);
  if (captureProof !== sign(context, source, captureRevision, expiresAt)) {
    throw new HttpProblem(403, 'CAPTURE_PROOF_INVALID', 'the proof is not for this reader and this text');
  }
  if (recalled.has(pageRefKey(source.pageRef))) throw new HttpProblem(409, 'SOURCE_RECALLED');
  const current = texts.get(keyOf(source));
  if (!current || expiresAt <= context.now || revisionOf(current.text) !== captureRevision) {
    throw new HttpProblem(409, 'SOURCE_REVISION_CHANGED', 'the text has to be read again');
  }

  const { exact, start, end, prefix = '', suffix = '' } = selector;
  const fold = foldHorizontalWhitespaceScalars;
  if (unicodeScalarLength(exact) > MAX_SELECTION) throw new HttpProblem(422, 'SELECTION_TOO_LONG');
  if (!fold(current.text).includes(fold(exact))) throw new HttpProblem(422, 'SELECTION_NOT_IN_SOURCE');
  const characters = [...fold(current.text)];
  const isAtPosition =
    characters.slice(start, end).join('') === fold(exact) &&
    characters.slice(0, start).join('').endsWith(fold(prefix)) &&
    characters.slice(end).join('').startsWith(fold(suffix));
  if (!isAtPosition) throw new HttpProblem(422, 'SELECTION_ANCHOR_MISMATCH');
  return current;
}

/** Excerpts of the page's previous text are rejected from now on. */
const removeTexts = (state: State, pageRef: PageRef) => {
  const { texts } = captures(state);
  for (const [key, text] of texts) if (pageRefKey(text.pageRef) === pageRefKey(pageRef)) texts.delete(key);
};

export const captureArea = defineArea({
  handlers: {},
  controls: {
    /** How long excerpts can be saved after a text was opened. */
    setCaptureLife(state, seconds: number) {
      captures(state).lifeSeconds = seconds;
    },
    /** Changes the text of a page. */
    revisePage(state, pageRef: PageRef) {
      const { revisions } = captures(state);
      revisions.set(pageRefKey(pageRef), (revisions.get(pageRefKey(pageRef)) ?? 0) + 1);
      removeTexts(state, pageRef);
    },
    /** Forbids new excerpts from a page. */
    recallPage(state, pageRef: PageRef) {
      captures(state).recalled.add(pageRefKey(pageRef));
    },
  },
});
