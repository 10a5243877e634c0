/*
 * Checks how excerpts from a wiki page are saved and when they are refused. Each excerpt is taken
 * from the page through the reader's own adapter, so its proof and position are genuine until a
 * test alters them. All tests share one phone and its server, so the signed-in user, the clock and
 * the state of the page carry over. The test that recalls the page therefore has to come last.
 */
import type { PageRef } from '@/core/contract/pageRef';
import type { SelectionExcerptRequest } from '@/core/contract/records/notes';
import type { WikiPageDetail } from '@/core/contract/records/wiki';
import { unwrap } from '@/core/operations';
import { adaptWikiPageOwnerReader } from '@/features/reader/engine/ownerDocument/ownerReaders';
import { type Phone, startPhone } from '@/testing/phone';

const SLUG = 'cha-hui';
const PAGE: PageRef = { surface: 'wiki', pageId: SLUG };

let phone: Phone;
beforeAll(async () => {
  phone = await startPhone({ user: 'lin' });
});

/** Opens the page and selects text in it, as the reader does. */
async function excerptOf(exact: string): Promise<SelectionExcerptRequest> {
  const page = unwrap(
    await phone.app.invoke<WikiPageDetail>('getWikiPage', { params: { path: { slug: SLUG } } }),
  );
  const document = adaptWikiPageOwnerReader(page, SLUG, page.page.contentMd);
  // The reason becomes the error's message, which the last test relies on when it expects
  // "recalled".
  if (document.kind !== 'verified') throw new Error(document.reason);
  const { capture } = document.captureContext;
  if (capture.state !== 'saveable') throw new Error(capture.reason);
  const { captureRevision, captureProof, projectionVersion } = capture.descriptor;
  const index = document.text.indexOf(exact);
  // Positions count code points, while indexOf counts UTF-16 units. A character outside the basic
  // plane before the excerpt adds 2 to `index` but 1 to `start`. The text must occur in the page,
  // and its first occurrence is taken.
  const start = [...document.text.slice(0, index)].length;
  return {
    capture: 'page_selection',
    source: {
      schemaVersion: 'page-capture-locator-v1',
      pageRef: document.pageRef,
      contentLocale: document.contentLocale,
      captureRevision,
      captureProof,
      projectionVersion,
    },
    selector: {
      schemaVersion: 'text-quote-v1',
      blockKind: 'prose',
      exact,
      prefix: document.text.slice(0, index).split('\n').at(-1),
      start,
      end: start + [...exact].length,
    },
  };
}

let keys = 0;
/**
 * Without a given key each call uses a new one, so two saves are two separate requests even with
 * the same body.
 */
const save = async (body: object, key = `key-${keys++}`) =>
  phone.app
    .invoke<{ id: string }>('createNote', { body, params: { header: { 'Idempotency-Key': key } } })
    .then(unwrap);

test('an excerpt from a page or its table is saved once for each idempotency key', async () => {
  const words = await excerptOf('比一个人喝要多想几步');
  const [first, again] = [await save(words, 'once'), await save(words, 'once')];
  expect(again).toEqual(first);
  await save(await excerptOf('白茶\t90 ℃'));
  const cells = await excerptOf('白茶\t90 ℃');
  // The same table cells with a space for the tab and a no-break space for the plain one: accepted
  // too, and stored just as sent.
  await save({ ...cells, selector: { ...cells.selector, exact: '白茶 90\u00a0℃' } });
  // Four saves leave three excerpts, because the repeated key added none.
  expect((await phone.server.savedExcerpts()).map(({ body }) => body)).toEqual([
    '比一个人喝要多想几步',
    '白茶\t90 ℃',
    '白茶 90\u00a0℃',
  ]);
});

// Each row spoils one field of an otherwise valid excerpt and names the error code expected for
// it.
test.each<[string, string, (excerpt: SelectionExcerptRequest) => void]>([
  ['from another text', 'SELECTION_NOT_IN_SOURCE', ({ selector }) => (selector.exact = '没有这句话')],
  ['at a wrong position', 'SELECTION_ANCHOR_MISMATCH', ({ selector }) => (selector.start += 1)],
  ['with a wrong text before it', 'SELECTION_ANCHOR_MISMATCH', ({ selector }) => (selector.prefix = '茶')],
  ['that is too long', 'SELECTION_TOO_LONG', ({ selector }) => (selector.exact = '茶'.repeat(2001))],
  [
    'of another page',
    'CAPTURE_PROOF_INVALID',
    ({ source }) => (source.pageRef = { ...PAGE, pageId: 'shui' }),
  ],
  [
    'with a later expiry time',
    'CAPTURE_PROOF_INVALID',
    ({ source }) => (source.captureProof = source.captureProof.replace(/^1/, '2')),
  ],
])('an excerpt %s is rejected', async (_, code, change) => {
  // Taken anew for each row, since `change` alters the object in place.
  const excerpt = await excerptOf('五六个人坐在一起喝茶');
  change(excerpt);
  await expect(save(excerpt)).rejects.toMatchObject({ code });
});

test('a capture proof is valid for one user only', async () => {
  const excerpt = await excerptOf('五六个人坐在一起喝茶');
  // The excerpt was made as lin, so only the user differs when it is saved.
  await phone.signIn('zhou');
  await expect(save(excerpt)).rejects.toMatchObject({ code: 'CAPTURE_PROOF_INVALID' });
  // Signs lin in again for the tests that follow on the same phone.
  await phone.signIn('lin');
});

test('excerpts are rejected after their proof has expired, and after the page was revised or recalled', async () => {
  await phone.server.setCaptureLife(60);
  // Has to be taken after the lifetime is set and before the clock moves.
  const late = await excerptOf('五六个人坐在一起喝茶');
  await phone.server.advanceClock(60_000);
  await expect(save(late)).rejects.toMatchObject({ status: 409, code: 'SOURCE_REVISION_CHANGED' });

  // A new excerpt with a fresh proof, so that the rejection below comes from the revision and not
  // from the expiry.
  const former = await excerptOf('五六个人坐在一起喝茶');
  await phone.server.revisePage(PAGE);
  await expect(save(former)).rejects.toMatchObject({ status: 409, code: 'SOURCE_REVISION_CHANGED' });
  const current = await excerptOf('五六个人坐在一起喝茶');
  // The sentence has moved further back, which shows that the revised text was read.
  expect(current.selector.start).toBeGreaterThan(former.selector.start);
  await save(current);

  await phone.server.recallPage(PAGE);
  // This excerpt was saved a moment ago, so only the recall can be the cause. The new key keeps
  // the earlier result from being returned.
  await expect(save(current)).rejects.toMatchObject({ status: 409, code: 'SOURCE_RECALLED' });
  await expect(excerptOf('五六个人坐在一起喝茶')).rejects.toThrow('recalled');
});
