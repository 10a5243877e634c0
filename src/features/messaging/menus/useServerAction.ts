import { useSingleAction } from '@/ui/form';
import { describeWriteError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';

/**
 * Runs one action on the server at a time. Always refetches afterwards, because the server may have done it despite an
 * error.
 */
export function useServerAction(refetch: () => Promise<unknown>) {
  const { run } = useSingleAction();
  return (work: () => Promise<unknown>, onDone?: () => void): Promise<void> =>
    run(async () => {
      try {
        await work();
        if (onDone) onDone();
      } catch (error) {
        showToast(describeWriteError(error, '操作失败，请重试', '操作结果不确定，请以当前显示为准'));
      }
      await refetch();
    });
}

export type RunAction = ReturnType<typeof useServerAction>;
