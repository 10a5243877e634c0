import { renderHook } from '@/testing/renderHook';
import { useLoadMore } from './useLoadMore';

test('asks for a page once, and again only after its load has been seen to end', async () => {
  const onLoadMore = jest.fn().mockRejectedValue(new Error('no network'));
  const idle = { hasNextPage: true, isFetchingNextPage: false, onLoadMore };
  const hook = await renderHook(useLoadMore, idle);

  await Promise.all([hook.result(), hook.result()]);
  await hook.result();
  expect(onLoadMore).toHaveBeenCalledTimes(1);

  await hook.update({ ...idle, isFetchingNextPage: true });
  await hook.result();
  expect(onLoadMore).toHaveBeenCalledTimes(1);

  await hook.update(idle);
  await hook.result();
  expect(onLoadMore).toHaveBeenCalledTimes(2);

  await hook.update({ ...idle, hasNextPage: false });
  await hook.result();
  expect(onLoadMore).toHaveBeenCalledTimes(2);
});
