import { queryKeys } from '@/core/cache/queryKeys';
import { callServer } from '@/core/callServer';
import { isApiError } from '@/core/operations';
import { testIdentityToken } from '@/core/platform/web/testIdentities';
import { savePreferences, updatePreferences } from '@/features/me/updatePreferences';
import { type Phone, startPhone } from '@/testing/phone';
import { SAMPLE_USERS } from '../../../local-backend/accounts';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone();
});
const signIn: Phone['signIn'] = (user) => phone.signIn(user);
/** Continues on another phone, where no user is signed in. */
async function takeNewPhone() {
  phone = await startPhone(phone);
}

/** What the user would see: the server's error code, or "ok". */
const outcome = (call: Promise<unknown>) =>
  call.then(
    () => 'ok',
    (error) => (isApiError(error) ? error.code : String(error)),
  );

/** The one-time tokens from the emails to an address, newest first. */
const tokensFor = async (email: string) =>
  (await phone.server.outbox())
    .filter(({ to }) => to === email)
    .map(({ text }) => text.split('\n').at(-1) ?? '');

test('a new user registers, verifies the email with the newest token, and signs in', async () => {
  const user = { email: 'an@quillspire.example', password: 'a long secret' };
  const request = { ...user, uniqueId: 'an_by_the_river' };
  expect(await outcome(callServer('register', { body: { ...request, uniqueId: 'linjian_reads' } }))).toBe(
    'REGISTER_UNIQUE_ID_TAKEN',
  );
  expect(
    await callServer('getRegisterUniqueIdAvailability', { params: { value: ' An_By_The_River ' } }),
  ).toMatchObject({
    available: true,
    normalizedUniqueId: request.uniqueId,
  });
  expect(await callServer('register', { body: { ...request, referralCode: 'linjian26' } })).toEqual({
    verificationEmailSent: true,
  });
  expect(await outcome(callServer('login', { body: user }))).toBe('EMAIL_NOT_VERIFIED');

  await callServer('resendVerification', { body: { email: user.email } });
  const [newest = '', older = ''] = await tokensFor(user.email);
  expect(await callServer('verifyEmail', { body: { token: older } })).toEqual({ verified: false });
  expect(await callServer('verifyEmail', { body: { token: newest } })).toMatchObject({
    verified: true,
    freeMonthlyGrantGranted: true,
  });
  expect(await callServer('verifyEmail', { body: { token: newest } })).toMatchObject({
    verified: true,
    freeMonthlyGrantGranted: false,
  });

  await signIn(user);
  expect(await callServer('getMe')).toMatchObject({ email: user.email, emailVerified: true });
});

test('a new password ends every session, and its token works once', async () => {
  const { email } = SAMPLE_USERS.lin;
  await signIn('lin');
  const other = phone.app;
  await takeNewPhone();

  await callServer('forgotPassword', { body: { email: 'nobody@quillspire.example' } });
  await callServer('forgotPassword', { body: { email } });
  expect(await phone.server.outbox()).toHaveLength(2);
  const [token = ''] = await tokensFor(email);
  await callServer('resetPassword', { body: { token, newPassword: 'another secret' } });
  expect(await outcome(callServer('resetPassword', { body: { token, newPassword: 'a third secret' } }))).toBe(
    'TOKEN_INVALID',
  );

  await expect(other.invoke('getMe')).rejects.toThrow();
  expect(other.session.getSnapshot().status).toBe('anonymous');
  expect(await outcome(callServer('login', { body: SAMPLE_USERS.lin }))).toBe('INVALID_CREDENTIALS');
  await signIn({ email, password: 'another secret' });
});

test('wrong passwords lock an email for a while, whether or not it has an account', async () => {
  for (const email of [SAMPLE_USERS.lin.email, 'nobody@quillspire.example']) {
    for (let attempt = 1; attempt <= 5; attempt += 1) {
      expect(await outcome(callServer('login', { body: { email, password: 'wrong' } }))).toBe(
        'INVALID_CREDENTIALS',
      );
    }
    expect(await outcome(callServer('login', { body: { email, password: 'wrong' } }))).toBe('ACCOUNT_LOCKED');
  }
  await expect(signIn('lin')).rejects.toMatchObject({ code: 'ACCOUNT_LOCKED', status: 423 });
  await phone.server.advanceClock(16 * MINUTE);
  await signIn('lin');
});

test('saved preferences show at once, and only to the user who saved them', async () => {
  await signIn('lin');
  const { session, queryClient } = phone.app;
  const keyOf = () => queryKeys.user(session.getSnapshot().userId ?? '', 'getMe');
  const lin = keyOf();
  await updatePreferences({ personalInstructions: null, readerFont: 'tsanger-yumo' });
  expect(queryClient.getQueryData(lin)).toMatchObject({
    displayName: '林间',
    personalInstructions: null,
    personalization: { reader: { font: 'tsanger-yumo' } },
  });
  await phone.server.fault({ on: 'updateMyPreferences', drop: 'response' });
  await savePreferences({ displayName: '林中', personalInstructions: null });

  await phone.server.fault({ on: 'updateMyPreferences', delayMs: 300 });
  // The logout request is lost, so the server still accepts the user's token.
  await phone.server.fault({ on: 'logout', drop: 'request' });
  const late = updatePreferences({ displayName: '林深' });
  await signIn('zhou');
  await late;
  expect([queryClient.getQueryData(lin), queryClient.getQueryData(keyOf())]).toEqual([undefined, undefined]);
});

test('a scheduled deletion blocks changes, can be cancelled in time, and is then carried out', async () => {
  const askForDeletion = (password: string) =>
    callServer('createAccountDeletionRequest', { body: { password, acknowledgeSubscriptionNotice: true } });
  const publicStatus = (requestId: string) =>
    callServer('getPublicAccountDeletionStatus', { params: { requestId } });

  await signIn('lin');
  expect(await outcome(askForDeletion('wrong'))).toBe('REAUTHENTICATION_REQUIRED');
  const { requestId } = await askForDeletion(SAMPLE_USERS.lin.password);
  expect(await outcome(callServer('updateMyPreferences', { body: { displayName: '林深' } }))).toBe(
    'ACCOUNT_DELETION_PENDING',
  );
  await callServer('cancelAccountDeletionRequest');
  expect(await callServer('getCurrentAccountDeletionRequest')).toBeNull();
  expect(await publicStatus(requestId)).toMatchObject({ status: 'cancelled' });

  await takeNewPhone();
  await signIn('shen');
  const request = await callServer('getCurrentAccountDeletionRequest');
  expect((await callServer('getMe')).accountDeletion).toMatchObject({ status: 'pending' });
  await phone.server.advanceClock(11 * DAY);
  expect(await outcome(callServer('login', { body: SAMPLE_USERS.shen }))).toBe(
    'ACCOUNT_DELETION_IN_PROGRESS',
  );
  await phone.server.advanceClock(DAY);
  expect(await outcome(callServer('login', { body: SAMPLE_USERS.shen }))).toBe('INVALID_CREDENTIALS');
  expect(await publicStatus(request?.requestId ?? '')).toMatchObject({
    status: 'completed',
  });
});

test('a provider signs in only linked accounts, and never merges accounts by email', async () => {
  const google = (idToken: string) => callServer('signInWithGoogle', { body: { idToken } });
  expect(await outcome(google(testIdentityToken('rejected')))).toBe('GOOGLE_CREDENTIAL_INVALID');
  expect(await outcome(google(testIdentityToken('unlinked')))).toBe('GOOGLE_ACCOUNT_LINK_REQUIRED');
  expect((await google(testIdentityToken('known'))).user?.email).toBe(SAMPLE_USERS.lin.email);
  const first = await google(testIdentityToken('new'));
  expect((await google(testIdentityToken('new'))).user?.id).toBe(first.user?.id);

  const proof = (identityToken: string) => ({
    body: { identityToken, authorizationCode: 'code', rawNonce: 'nonce' },
  });
  const own = proof(testIdentityToken('unlinked'));
  await signIn('zhou');
  expect((await callServer('listMyAuthIdentities')).identities).toEqual([]);
  const foreign = callServer('linkMyAppleAuthIdentity', proof(testIdentityToken('known')));
  expect(await outcome(foreign)).toBe('APPLE_IDENTITY_CONFLICT');
  expect((await callServer('linkMyAppleAuthIdentity', own)).identities).toMatchObject([
    { provider: 'apple' },
  ]);
  await phone.app.session.applyTokens(await callServer('signInWithApple', own));
  expect((await callServer('getMe')).email).toBe(SAMPLE_USERS.zhou.email);
  expect(await outcome(callServer('unlinkMyAppleAuthIdentity', own))).toBe('ok');
});
