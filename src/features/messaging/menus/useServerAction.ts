import { useSingleAction } from '@/ui/form';
import { describeWriteError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';

/** Does one thing on the server at a time. Afterwards, and whatever the answer was, the server says how it is now. */
export function useServerAction(reread: () => Promise<unknown>) {
  const { run } = useSingleAction();
  return (work: () => Promise<unknown>, onDone?: () => void): Promise<void> =>
    run(async () => {
      try {
        await work();
        if (onDone) onDone();
      } catch (error) {
        showToast(describeWriteError(error, '操作失败，请重试', '操作结果不确定，请以当前显示为准'));
      }
      await reread();
    });
}

export type Act = ReturnType<typeof useServerAction>;
