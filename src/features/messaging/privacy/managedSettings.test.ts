import { describeNumberProblem, draftOf, type ManagedDraft, updateOf } from './managedSettings';

const saved = {
  mode: false,
  personaSlug: null,
  modelId: 'm1',
  schedule: { mode: 'always' },
  replyCooldownSeconds: 60,
  dailyCreditCap: null,
  dailyGenerationLimit: 20,
  delegationAcknowledgedAt: null,
} as const;

test.each<[Partial<ManagedDraft>, object]>([
  [{}, { update: { mode: false, replyCooldownSeconds: 60, dailyCreditCap: null, dailyGenerationLimit: 20 } }],
  [
    { cooldown: ' ', creditCap: '1.5', generationLimit: ' ' },
    { update: { replyCooldownSeconds: 0, dailyCreditCap: 1.5, dailyGenerationLimit: null } },
  ],
  [{ mode: 'auto' }, { problem: '请先确认托管授权' }],
  [{ mode: 'auto', isAuthorised: true }, { update: { mode: 'auto', delegationAcknowledged: true } }],
])('%j typed over the saved settings results in %j', (typed, result) => {
  expect(updateOf({ ...draftOf(saved), ...typed }, saved)).toMatchObject(result);
});

test.each([null, undefined, 7])('the unknown mode %j is sent back unchanged', (mode) => {
  const settings = { ...saved, mode };
  expect(updateOf(draftOf(settings), settings)).toMatchObject({ update: { mode, modelId: 'm1' } });
});

test.each([
  [' 60 ', null],
  ['１．５', null],
  ['', null],
  ['三', '请填写有效数字'],
  ['1e999', '请填写有效数字'],
])('the number "%s" has the problem %s', (text, problem) => {
  expect(describeNumberProblem(text)).toBe(problem);
});
