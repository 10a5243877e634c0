import { act } from 'react';
import { services } from '@/core/services';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { useEngagementEvents } from './useEngagementEvents';

test('a user does not learn that the previous user’s like was rejected', async () => {
  const { server, signIn } = await startPhone({ user: 'lin' });
  services().flags.getState().setServerCapabilities({ public_comment_write: true });
  const { result: queue } = await renderHook(useEngagementEvents, undefined);
  const like = () => queue.report({ kind: 'like', pageRef: { surface: 'archive', pageId: '1' } });
  const refuse = (delayMs?: number) =>
    server.fault({ on: 'recordContentEngagementEvents', status: 422, delayMs });

  await refuse();
  await expect(like()).rejects.toThrow();

  await refuse(500);
  const heard = jest.fn();
  like().catch(heard);
  await act(() => signIn('zhou'));
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(heard).not.toHaveBeenCalled();
});
