import { callServer } from '@/core/callServer';
import type { Note } from '@/core/contract/records/notes';
import { replyTextOf } from '@/core/streams/chatSend';
import { type Phone, startPhone } from '@/testing/phone';
import { toastStore } from '@/ui/toastStore';
import { askAboutNotes, cancelWaitingQuestion, waitingQuestionStore } from './askAboutNotes';
import { createStudyConversation } from './createStudyConversation';

const toast = () => toastStore.getState().current?.message;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ user: 'lin' });
});

async function findNotes(query: string): Promise<Note[]> {
  return (await callServer('searchNotes', { body: { query, limit: 20, sort: 'newest' } })).items;
}

const getBundle = (bundleId: string) => callServer('getNotesContextBundle', { params: { bundleId } });

async function gather(...queries: string[]) {
  const notes = await Promise.all(queries.map(findNotes));
  return getBundle((await askAboutNotes(notes.map(([note]) => note as Note))) ?? '');
}

const balance = async () => (await callServer('getCreditBalance')).balance;

test('private messages have to be confirmed, and again after they have changed', async () => {
  const first = await gather('你不问的时候', '桥头那棵柳树');
  expect(first.items.map(({ body }) => body)).toEqual(['你不问的时候，就快了。', '桥头那棵柳树发芽了，▇▇▇▇']);
  expect(first).toMatchObject({ requiresReview: true, bundleReceipt: null, redactedItemCount: 1 });

  const confirm = ({ bundleId, bundleVersion }: typeof first) =>
    callServer('acknowledgeNotesContextBundleRedaction', {
      params: { bundleId },
      body: { expectedBundleVersion: bundleVersion },
    });
  const [note] = await findNotes('桥头那棵柳树');
  await phone.server.annotateNote({ id: note?.id ?? '', annotation: '周六去。' });
  await expect(confirm(first)).rejects.toMatchObject({ status: 409 });
  const second = await getBundle(first.bundleId);
  expect(second.items[1]?.body).toContain('周六去。');
  await confirm(second);
  expect(await getBundle(first.bundleId)).toMatchObject({ requiresReview: false, bundleReceipt: /./ });
});

test('asking the same text again completes an interrupted reply, and is paid once', async () => {
  const bundle = await gather('你不问的时候');
  const question = { ...bundle, bundleReceipt: bundle.bundleReceipt ?? '', model: 'quill/river' };
  const study = createStudyConversation();
  const before = await balance();
  const half = await study.send({ ...question, userText: '为什么？断开' });
  expect(half).toMatchObject({ status: 'uncertain' });
  const paid = before - (await balance());
  expect(paid).toBeGreaterThan(0);
  expect(await getBundle(bundle.bundleId)).toMatchObject({ status: 'consumed' });

  const whole = await study.send({ ...question, userText: ' 为什么？断开 ' });
  expect(whole).toMatchObject({ status: 'done', clientMessageId: half?.clientMessageId });
  expect(replyTextOf(whole ?? study.store.getState()).length).toBeGreaterThan(
    replyTextOf(half ?? study.store.getState()).length,
  );
  expect(before - (await balance())).toBe(paid);
  expect(await study.send({ ...question, userText: '为什么？断开' })).toMatchObject({ errorStatus: 409 });
});

test('asking the same text again after a stop returns the whole reply, and is paid once', async () => {
  const bundle = await gather('你不问的时候');
  const question = { ...bundle, bundleReceipt: bundle.bundleReceipt ?? '', model: 'quill/river' };
  const study = createStudyConversation();
  const before = await balance();
  const reply = study.send({ ...question, userText: '为什么？' });
  await new Promise<void>((resolve) => {
    study.store.subscribe((state) => replyTextOf(state) && resolve());
  });
  study.stop();
  expect(await reply).toMatchObject({ status: 'aborted' });
  const whole = await study.send({ ...question, userText: '为什么？' });
  expect(whole).toMatchObject({ status: 'done' });
  expect(before - (await balance())).toBe(whole?.stream.credit?.credits);
});

test('a question that needs confirmation on another device continues after it, or can be cancelled', async () => {
  await callServer('createNote', { body: { capture: 'manual', body: '这一条先问我。' } });
  const notes = await findNotes('先问我');
  expect(await askAboutNotes(notes)).toBeNull();
  expect(waitingQuestionStore.getState().clientActionId).not.toBeNull();
  await phone.server.allowNoteQuestions();
  expect(await askAboutNotes(notes)).not.toBeNull();
  expect(waitingQuestionStore.getState().clientActionId).toBeNull();

  await askAboutNotes(notes);
  await phone.server.fault({ on: 'cancelNotesAskAiConfirmation', drop: 'response' });
  await cancelWaitingQuestion();
  expect(toast()).toBe('取消结果不确定，请稍后查看');
  await cancelWaitingQuestion();
  expect(toast()).toBe('待确认操作已取消');
  expect(waitingQuestionStore.getState().clientActionId).toBeNull();
});
