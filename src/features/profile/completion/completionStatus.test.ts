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
  ['an unreachable server does not cover the app', {}, null],
  ['a complete profile opens nothing', { status: 'complete', isRequired: true }, null],
  ['missing parts open the form in the messages', { status: 'needs_both' }, 'form'],
  ['missing parts open nothing elsewhere', { status: 'needs_both', isInMessaging: false }, null],
  [
    'missing parts open the form anywhere when a message needs them',
    { status: 'needs_both', isInMessaging: false, isRequired: true },
    'form',
  ],
  ['a message needs the profile, which is being fetched', { isRequired: true, isFetching: true }, 'checking'],
  ['a message needs the profile, which cannot be fetched', { isRequired: true }, 'check_error'],
] as const)('%s', (_, change, page) => {
  expect(completionPage({ ...situation, ...change })).toBe(page);
});
