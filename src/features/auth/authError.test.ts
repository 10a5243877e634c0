import { ApiError, TransportError } from '@/core/operations';
import { authError } from './authError';

test.each<[string, unknown, string]>([
  ['the server cannot be reached', new TransportError('timeout'), '请检查网络后重试。'],
  [
    'the server is in maintenance',
    new ApiError({ status: 503, code: 'DOWN' }),
    '服务暂时不可用，请稍后再试。',
  ],
  [
    'a proxy reports a failing server',
    new TransportError('non-json', { status: 502 }),
    '服务暂时不可用，请稍后再试。',
  ],
  [
    'the server rejects a field',
    new ApiError({ status: 422, code: 'VALIDATION_ERROR', details: { fields: { password: '密码太短' } } }),
    '密码太短',
  ],
  ['the device cannot store the session', new Error('write failed'), '本机安全存储暂时不可用，请稍后再试。'],
])('the hint when %s', (_case, error, hint) => {
  expect(authError(error, '登录失败')).toMatchObject({ title: '登录失败', hint });
});
