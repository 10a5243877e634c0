import { callServer } from '@/core/callServer';
import { useUserQuery } from '@/core/serverQueries';
import type { Handlers } from '../../local-backend/operation';

// Mistakes that the type check has to find. It fails in this file if it misses one.

export const wrongHandlers: Handlers = {
  // @ts-expect-error: a balance is a number
  getCreditBalance: () => ({ balance: 'much', freeBalance: 0, rewardBalance: 0 }),
  // @ts-expect-error: the request has no such field
  login: ({ body }) => body.userName,
  // @ts-expect-error: the path has no such parameter
  revokeMyWebSession: ({ param }) => void param('sessionId'),
};

export async function wrongCalls() {
  // @ts-expect-error: an email address is a text
  const address: number = (await callServer('getMe')).email;
  // @ts-expect-error: a password is missing
  await callServer('login', { body: { email: 'lin@quillspire.example' } });
  // @ts-expect-error: the session's ID is missing
  await callServer('revokeMyWebSession');
  return address;
}

export function useWrongRecord(): number | undefined {
  // @ts-expect-error: an email address is a text
  return useUserQuery('getMe').data?.email;
}
