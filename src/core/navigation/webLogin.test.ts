import { nativeAppleAuthenticationPort } from '@/core/platform/nativeSignIn';
import { openApp } from '@/testing/phone';
import { decideWebQrLogin } from './webLogin';

const invoke = jest.spyOn(openApp(), 'invoke').mockResolvedValue({ data: {}, response: new Response() });
jest.mock('@/core/platform/nativeSignIn', () => ({
  nativeAppleAuthenticationPort: { authorize: jest.fn() },
}));

test('only an approval that needs it asks for a fresh credential, and without one nothing is sent', async () => {
  const request = { transactionId: 't1', stepUpRequired: true };
  const authorize = jest.mocked(nativeAppleAuthenticationPort.authorize);
  authorize.mockRejectedValue(new Error('cancelled'));
  await expect(decideWebQrLogin({ ...request, decision: 'approve' })).rejects.toThrow('cancelled');
  expect(invoke).not.toHaveBeenCalled();

  await decideWebQrLogin({ ...request, decision: 'deny' });
  await decideWebQrLogin({ ...request, decision: 'deny' });
  const key = expect.stringMatching(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  expect(invoke.mock.lastCall).toMatchObject([
    'denyWebQrLoginChallenge',
    {
      params: { path: { transactionId: 't1' }, header: { 'Idempotency-Key': key } },
      body: { confirmationVersion: 'web-qr-login-v1' },
    },
  ]);
  const [first, second] = invoke.mock.calls;
  expect(first).not.toEqual(second);
});
