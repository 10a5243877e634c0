import { nativeAppleAuthenticationPort } from '@/core/platform/nativeSignIn';
import { testIdentityToken } from '@/core/platform/web/testIdentities';
import { startPhone } from '@/testing/phone';
import { createWebQrDecision } from './webLogin';

jest.mock('@/core/platform/nativeSignIn', () => ({
  nativeAppleAuthenticationPort: { authorize: jest.fn() },
}));

test('a browser sign-in is approved once, with a new credential if needed, even after lost responses', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const transactionId = await server.beginWebLogin({ stepUpRequired: true });
  const decide = createWebQrDecision({ transactionId, stepUpRequired: true });
  const authorize = jest.mocked(nativeAppleAuthenticationPort.authorize);

  authorize.mockRejectedValueOnce(new Error('cancelled'));
  await expect(decide('approve')).rejects.toThrow('cancelled');
  expect(await server.webLoginState(transactionId)).toBe('open');

  const proof = testIdentityToken('known');
  authorize.mockResolvedValue({ identityToken: proof, authorizationCode: proof, rawNonce: proof });
  await server.fault({ on: 'approveWebQrLoginChallenge', times: 9, drop: 'response' });
  await expect(decide('approve')).rejects.toMatchObject({ kind: 'network' });
  await server.clearFaults();
  await server.fault({ on: 'approveWebQrLoginChallenge', status: 500 });
  await expect(decide('approve')).rejects.toMatchObject({ status: 500 });
  await decide('approve');
  expect(await server.webLoginState(transactionId)).toBe('approved');
  await expect(createWebQrDecision({ transactionId, stepUpRequired: true })('deny')).rejects.toMatchObject({
    status: 409,
  });
  expect(authorize).toHaveBeenCalledTimes(2);
});
