import { ApiError, TransportError } from '@/core/operations';
import { authError } from './authError';

test.each<[string, unknown, string]>([
  ['no server was reached', new TransportError('timeout'), '请检查网络后重试。'],
  ['the server rests', new ApiError({ status: 503, code: 'DOWN' }), '服务暂时不可用，请稍后再试。'],
  [
    'one before the server says so',
    new TransportError('non-json', { status: 502 }),
    '服务暂时不可用，请稍后再试。',
  ],
  [
    'the server names a flaw',
    new ApiError({ status: 422, code: 'VALIDATION_ERROR', details: { fields: { password: '密码太短' } } }),
    '密码太短',
  ],
  ['the device keeps nothing', new Error('write failed'), '本机安全存储暂时不可用，请稍后再试。'],
])('when %s, a form sends nobody after another cause', (_case, error, hint) => {
  expect(authError(error, '登录失败')).toMatchObject({ title: '登录失败', hint });
});
