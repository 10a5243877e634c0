import { callServer } from '@/core/callServer';
import { useUserQuery } from '@/core/serverQueries';
import type { Handlers } from '../../local-backend/operation';

// Mistakes that the type check has to find. It fails here as soon as it lets one of them through.

export const wrongHandlers: Handlers = {
  // @ts-expect-error: a balance is a number
  getCreditBalance: () => ({ balance: 'much', freeBalance: 0, rewardBalance: 0 }),
  // @ts-expect-error: what the app sends has no such field
  login: ({ body }) => body.userName,
  // @ts-expect-error: nor has the path
  revokeMyWebSession: ({ param }) => void param('sessionId'),
};

export async function wrongCalls() {
  // @ts-expect-error: an address is a text
  const address: number = (await callServer('getMe')).email;
  // @ts-expect-error: a password is missing
  await callServer('login', { body: { email: 'lin@quillspire.example' } });
  // @ts-expect-error: nobody has said which session
  await callServer('revokeMyWebSession');
  return address;
}

export function useWrongRecord(): number | undefined {
  // @ts-expect-error: an address is a text
  return useUserQuery('getMe').data?.email;
}
