import { useState } from 'react';
import { callServer } from '@/core/callServer';
import type { ResearchJob } from '@/core/contract/records/research';
import { screenHref } from '@/core/navigation/screenHref';
import { isApiError, isNotFound } from '@/core/operations';
import { goBack } from '@/shell/goBack';
import { isActivePage } from '@/shell/returnTo';
import { useAction } from '@/ui/form/useAction';
import { DoubleTapGuard } from '@/ui/press/DoubleTapGuard';
import { ActionButton } from '@/ui/state';
import { describeUnsentError, describeWriteError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';
import { refetchResearch, refetchResearchJob } from './refetchResearch';
import { hasEnded } from './statusCopy';

/** Cancels a running job, or removes a finished one from the list. */
export function CancelOrDeleteButton({ job }: { job: ResearchJob }) {
  const params = { researchJobId: job.id };
  const [isConfirming, setIsConfirming] = useState(false);
  const cancelling = useAction({
    onError: (error) =>
      showToast(describeWriteError(error, '取消未生效，请刷新查看', '取消结果不确定，请刷新查看')),
    refetch: () => refetchResearchJob(job.id),
  });
  const deletion = useAction({
    async onError(error) {
      const isRunning = isApiError(error) && error.status === 409;
      const unclear = isRunning ? '任务仍在进行，请先取消' : '删除结果不确定，请刷新历史确认';
      showToast(describeUnsentError(error) ?? unclear);
      setIsConfirming(false);
      await refetchResearchJob(job.id);
    },
  });

  const cancel = () =>
    cancelling.run(async () => {
      await callServer('cancelResearchJob', { params });
      showToast('已请求取消，已发生成本仍会结算');
    });
  const remove = () =>
    deletion.run(async () => {
      await callServer('deleteResearchJob', { params }).catch((error) => {
        // If the job no longer exists, another device has already deleted it.
        if (!isNotFound(error)) throw error;
      });
      showToast('已从研究历史移除');
      if (isActivePage(screenHref('RESEARCH_JOB', params))) goBack(screenHref('RESEARCH_LIST'));
      refetchResearch();
    });

  if (!hasEnded(job)) {
    const isCancelling = cancelling.pending || job.status === 'cancelling';
    return <ActionButton variant="quiet" label="取消任务" disabled={isCancelling} onPress={cancel} />;
  }
  return (
    <>
      <ActionButton
        variant="quiet"
        label={isConfirming ? '确认删除任务' : '从历史删除'}
        disabled={deletion.pending}
        onPress={() => (isConfirming ? remove() : setIsConfirming(true))}
      />
      {isConfirming ? <DoubleTapGuard /> : null}
    </>
  );
}
