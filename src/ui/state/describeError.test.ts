import { callServer } from '@/core/callServer';
import { startPhone } from '@/testing/phone';
import { describeError, describeUnsentText, describeValidationError } from './describeError';

test('a broken link leads to "not found", also when its ID is not allowed in a request', async () => {
  await startPhone({ user: 'lin' });
  const answerFor = (conversationRef: string) =>
    callServer('getMessagingConversation', { params: { conversationRef } }).catch(describeError);

  const missing = { title: '内容不存在', canRetry: false };
  expect(await answerFor('nobody')).toMatchObject(missing);
  expect(await answerFor('a..b')).toMatchObject(missing);
  expect(await answerFor('..')).toMatchObject(missing);
});

test('a write of an expired session says that the text is kept, but not every 401 does', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const body = { subject: '找不到下载', bodyMd: '换了手机以后' };
  const reasonFor = () => callServer('createInboxThread', { body }).then(() => 'sent', describeUnsentText);

  // The address is not verified.
  await server.fault({ on: 'createInboxThread', status: 401, times: 2 });
  expect(await reasonFor()).toBeNull();

  await server.expireAccessTokens();
  await server.revokeRefreshTokens();
  expect(await reasonFor()).toBe('登录状态已失效，写好的内容已保留，请重新登录后再试');
});

test('a form shows what the server rejects about its own fields', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const fields = { preferredLanguage: 'unknown', displayName: '太长', about: '太短' };
  await server.fault({
    on: 'updateMyPreferences',
    status: 422,
    code: 'VALIDATION_ERROR',
    details: { fields },
  });
  const error = await callServer('updateMyPreferences', { body: {} }).catch((cause) => cause);
  const names = new Map([
    ['about', '个人简介'],
    ['displayName', '显示名称'],
  ]);
  expect(describeValidationError(error, names)).toBe('显示名称：太长');
  expect(describeValidationError(error, new Map())).toBeNull();
});
