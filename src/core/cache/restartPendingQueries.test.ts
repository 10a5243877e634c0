import { QueryObserver } from '@tanstack/react-query';
import { createAppQueryClient } from './queryClient';
import { restartPendingQueries } from './restartPendingQueries';

test('only queries without data are restarted', async () => {
  const queryClient = createAppQueryClient();
  const lost = jest
    .fn()
    .mockReturnValueOnce(new Promise(() => {}))
    .mockResolvedValue('here');
  const known = jest.fn().mockResolvedValue('known');
  const stop = [lost, known].map((queryFn, index) =>
    new QueryObserver(queryClient, { queryKey: [index], queryFn }).subscribe(() => {}),
  );
  await new Promise(setImmediate);
  await restartPendingQueries(queryClient);
  expect(queryClient.getQueryData([0])).toBe('here');
  expect([lost, known].map(({ mock }) => mock.calls.length)).toEqual([2, 1]);
  for (const end of stop) end();
  queryClient.clear();
});
