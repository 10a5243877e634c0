import { resolveProfileAvatarUrl } from './profileAvatarUrl';

test.each([
  ['/avatars/a.png', 'https://api.example/avatars/a.png'],
  [' HTTPS://cdn.example/a b.png ', 'https://cdn.example/a%20b.png'],
  [undefined, null],
  ['  ', null],
  ['avatars/a.png', null],
  ['//cdn.example/a.png', null],
  ['http://cdn.example/a.png', null],
  ['https://user@cdn.example/a.png', null],
])('the avatar address %p becomes %p', (raw, address) => {
  expect(resolveProfileAvatarUrl(raw, 'https://api.example')).toBe(address);
});
