import { intentParamsOf, readIntent } from './loginIntent';

const NOTES = '/(main)/(tabs)/contents/notes';

test.each([
  [
    { intentPath: NOTES, intentParams: '{"filter":"all"}' },
    { pathname: NOTES, params: { filter: 'all' } },
  ],
  [
    { intentPath: NOTES, intentParams: 'not JSON' },
    { pathname: NOTES, params: {} },
  ],
  [
    { intentPath: NOTES, intentParams: '["/me"]' },
    { pathname: NOTES, params: {} },
  ],
  [
    { intentPath: NOTES, intentParams: 'null' },
    { pathname: NOTES, params: {} },
  ],
  [{ intentPath: '/contents/wiki/呼吸' }, { pathname: '/contents/wiki/呼吸', params: {} }],
  [{ intentPath: '/' }, { pathname: '/', params: {} }],
  [{ intentParams: '{"filter":"all"}' }, null],
  [{ intentPath: '' }, null],
  [{ intentPath: 'https://evil.example/login' }, null],
  [{ intentPath: '//evil.example' }, null],
  [{ intentPath: '/\\evil.example' }, null],
  [{ intentPath: '/\t/evil.example' }, null],
  [{ intentPath: ' /me' }, null],
  [{ intentPath: 'me' }, null],
])('a sign-in with %j continues at %j', (params, intent) => {
  expect(readIntent(params)).toEqual(intent);
});

test('the login screen gets the whole route, and only when there is one', () => {
  expect(intentParamsOf()).toEqual({});
  const intent = { pathname: '/(main)/engagement/[pageRef]/chat', params: { pageRef: 'wiki:呼吸' } };
  expect(readIntent(intentParamsOf(intent))).toEqual(intent);
});
