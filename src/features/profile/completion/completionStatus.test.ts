import { completionPage, completionStatus } from './completionStatus';

test.each([
  [undefined, undefined, 'unknown'],
  [{ displayName: '林间', messagingProfileComplete: true }, undefined, 'complete'],
  [{ displayName: '林间', messagingProfileComplete: false }, undefined, 'unknown'],
  [{ displayName: '林间', messagingProfileComplete: true }, { uniqueId: null }, 'needs_unique_id'],
  [{ displayName: '林间', messagingProfileComplete: false }, { uniqueId: 'linjian_reads' }, 'complete'],
  [
    { displayName: '  ', messagingProfileComplete: false },
    { uniqueId: 'linjian_reads' },
    'needs_display_name',
  ],
  [{ displayName: null }, { uniqueId: null }, 'needs_both'],
])('an account %j with the profile %j is %s', (me, profile, status) => {
  expect(completionStatus(me, profile)).toBe(status);
});

const situation = {
  status: 'unknown',
  isRequired: false,
  isInMessaging: true,
  isFetching: false,
} as const;

test.each([
  ['a server out of reach covers nothing', {}, null],
  ['somebody complete is left alone', { status: 'complete', isRequired: true }, null],
  ['what is missing is asked for among the messages', { status: 'needs_both' }, 'form'],
  ['and nowhere else', { status: 'needs_both', isInMessaging: false }, null],
  ['unless a message waits for it', { status: 'needs_both', isInMessaging: false, isRequired: true }, 'form'],
  ['a message waits for an answer', { isRequired: true, isFetching: true }, 'checking'],
  ['a message waits, and there is no answer', { isRequired: true }, 'check_error'],
] as const)('%s', (_, change, page) => {
  expect(completionPage({ ...situation, ...change })).toBe(page);
});
