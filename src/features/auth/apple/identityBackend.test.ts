import type { AppleAuthRequest, AppleAuthResponse, AppleIdentityBackend } from './contract';
import {
  createPublishedAppleAuthTransport,
  createReviewedSourceAppleIdentityBackend,
} from './identityBackend';

const CREDENTIAL = { identityToken: 'token', authorizationCode: 'code', rawNonce: 'nonce', fullName: '林间' };
const KEY = '0f0e0d0c-0b0a-4908-8706-050403020100';

const TOKENS = {
  accessToken: 'a',
  refreshToken: 'r',
  expiresIn: 900,
  user: { id: 'u', email: 'u@quillspire.example', emailVerified: true },
};
const APPLE = { provider: 'apple', linkedAt: '2026-01-08T12:30:00.000Z', authorizationState: 'active' };
const identities = (apple: object, passwordEnabled = true) => ({
  passwordEnabled,
  identities: ['?', { provider: 'google' }, apple],
});
const DELETION = {
  requestId: 'd',
  status: 'pending',
  requestedAt: 't',
  scheduledPurgeAt: 't',
  cancellableUntil: 't',
  processingStartedAt: null,
  completedAt: null,
  cancelledAt: null,
  retainedRecordCategories: ['financial_ledger'],
};
const { completedAt: _, ...OPEN_DELETION } = DELETION;
const { requestedAt: __, ...INCOMPLETE_DELETION } = DELETION;

const REJECTED = 'refused';

async function callBackend(
  role: keyof AppleIdentityBackend,
  response: AppleAuthResponse,
  sent: AppleAuthRequest[] = [],
  key = KEY,
) {
  const backend = createReviewedSourceAppleIdentityBackend({
    uuid: () => key,
    transport: {
      async execute(request) {
        sent.push(request);
        return response;
      },
    },
  });
  return backend[role](CREDENTIAL).catch((error) => (sent.length > 0 ? REJECTED : error.operationId));
}

test.each<[keyof AppleIdentityBackend, number, unknown, unknown]>([
  ['signIn', 200, { ...TOKENS, user: { ...TOKENS.user, messagingProfileComplete: true } }, TOKENS],
  ['signIn', 201, TOKENS, REJECTED],
  ['signIn', 200, { ...TOKENS, user: { ...TOKENS.user, id: null } }, REJECTED],
  ['signIn', 200, { ...TOKENS, user: { ...TOKENS.user, id: 7 } }, { user: { id: '7' } }],
  ['listIdentity', 200, identities(APPLE), { linked: true, canUnlink: true, finalMethod: false }],
  ['listIdentity', 200, identities(APPLE, false), { linked: true, canUnlink: false, finalMethod: true }],
  ['listIdentity', 200, identities({ ...APPLE, unlinkable: false }), { canUnlink: false, finalMethod: true }],
  [
    'listIdentity',
    200,
    identities({ ...APPLE, authorizationState: 'revoked' }),
    { authorizationState: 'unknown' },
  ],
  ['listIdentity', 200, identities({ provider: 'apple' }), REJECTED],
  ['listIdentity', 200, identities({}), { linked: false, passwordEnabled: true }],
  ['linkIdentity', 201, identities(APPLE), { linked: true }],
  ['unlinkIdentity', 204, undefined, { linked: false }],
  ['unlinkIdentity', 200, {}, REJECTED],
  ['createDeletionRequest', 201, DELETION, DELETION],
  ['createDeletionRequest', 201, OPEN_DELETION, DELETION],
  ['createDeletionRequest', 201, INCOMPLETE_DELETION, REJECTED],
  ['createDeletionRequest', 201, { ...DELETION, publicStatusUrl: 5 }, REJECTED],
])('%s: status %i with %j', async (role, status, data, result) => {
  const outcome = await callBackend(role, { status, data });
  if (result === REJECTED) expect(outcome).toBe(REJECTED);
  else expect(outcome).toMatchObject(result as object);
});

test('a credential is sent without other data, and with a valid idempotency key', async () => {
  const sent: AppleAuthRequest[] = [];
  await callBackend('createDeletionRequest', { status: 200, data: DELETION }, sent, KEY.toUpperCase());
  const { fullName: _name, ...proof } = CREDENTIAL;
  expect(sent).toEqual([
    {
      operationId: 'createAppleAccountDeletionRequest',
      headers: { 'Idempotency-Key': KEY },
      body: { ...proof, acknowledgeSubscriptionNotice: true },
    },
  ]);
  for (const key of [KEY.replace('-4', '-6'), KEY.replace('-8', '-c')]) {
    expect(await callBackend('signIn', { status: 200, data: TOKENS }, [], key)).toBe('Idempotency-Key');
  }
});

test('the transport rejects unknown operations and missing headers', async () => {
  const invoke = jest.fn();
  const transport = createPublishedAppleAuthTransport({ invoke });
  const headers = { 'Idempotency-Key': KEY };
  await expect(transport.execute({ operationId: 'signInWithApple', headers })).rejects.toMatchObject({
    operationId: 'signInWithApple:X-Client-Platform',
  });
  await expect(transport.execute({ operationId: 'login', headers })).rejects.toMatchObject({
    operationId: 'published-operation-registry',
  });
  expect(invoke).not.toHaveBeenCalled();
});
