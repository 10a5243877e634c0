import { transcriptCard, transcriptionConfirmBody } from './transcriptionRules';

const voice = { id: 'a', durationMs: 6001 };
const estimate = {
  attachmentId: 'a',
  maximumCredits: 4,
  currentBalance: 30,
  cached: false,
  balanceCoversMaximum: true,
};

test.each([
  ['the estimated cost', estimate, /^这段 7 秒语音.*上限为 4 积分，当前余额 30 积分。费用上限不是/],
  ['that the balance may be too low', { ...estimate, balanceCoversMaximum: false }, /当前余额低于最坏情况/],
  ['that the result is free', { ...estimate, cached: true, maximumCredits: 0 }, /本次不扣积分。当前余额 30/],
  ['only that it costs credits', { ...estimate, attachmentId: 'b' }, /并消耗积分；同一段语音只收一次/],
  ['only that it costs credits, without an estimate', null, /并消耗积分；同一段语音只收一次/],
])('the confirmation before a transcription shows %s', (_name, known, expected) => {
  expect(transcriptionConfirmBody(voice, known)).toMatch(expected);
});

const done = {
  requestId: 'r',
  status: 'succeeded',
  transcriptText: ' 你好 ',
  creditsCharged: 3,
  balanceAfter: 27,
};

test.each([
  ['running', { requestId: 'r', status: 'queued' }, false, '转写中…|转写可能有误 · 请稍候'],
  ['done just now', done, true, '你好|转写可能有误 · 本次消耗 3 积分，余额 27 积分'],
  ['done before', done, false, '你好|转写可能有误'],
  ['free', { ...done, creditsCharged: 0, balanceAfter: undefined }, true, '你好|转写可能有误 · 本次未扣积分'],
  ['empty', { ...done, transcriptText: ' ' }, true, undefined],
  ['expired', { ...done, status: 'expired' }, true, undefined],
])('the card of a transcription that is %s', (_name, transcription, showsCost, expected) => {
  const card = transcriptCard(transcription, showsCost);
  expect(card ? `${card.body}|${card.micro}` : undefined).toBe(expected);
});
