import { useSingleAction } from '@/ui/form';
import { whyNotWritten } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';

/** Does one thing on the server at a time. Afterwards, and whatever the answer was, the server says how it is now. */
export function useAct(reread: () => Promise<unknown>) {
  const { run } = useSingleAction();
  return (work: () => Promise<unknown>, onDone?: () => void): Promise<void> =>
    run(async () => {
      try {
        await work();
        onDone?.();
      } catch (error) {
        showToast(whyNotWritten(error) ?? '操作失败，请重试');
      }
      await reread();
    });
}

export type Act = ReturnType<typeof useAct>;
