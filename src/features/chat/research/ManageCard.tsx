import { useState } from 'react';
import { View } from 'react-native';
import { callServer } from '@/core/callServer';
import type { ResearchJob } from '@/core/contract/records/research';
import type { Body } from '@/core/contract/serverOperations';
import { isApiError } from '@/core/operations';
import { Field } from '@/ui/form';
import { useAction } from '@/ui/form/useAction';
import { ActionButton } from '@/ui/state';
import { describeUnsentError } from '@/ui/state/describeError';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { Card } from './Card';
import { refetchResearchJob } from './refetchResearch';
import { titleOf } from './statusCopy';

export function ManageCard({ job }: { job: ResearchJob }) {
  const [title, setTitle] = useState('');
  const { pending, run } = useAction({
    onError(error) {
      const isRejected = isApiError(error) && error.status === 422;
      const failed = isRejected ? '标题需为 1–100 个字符' : '更新结果不确定，正在刷新';
      showToast(describeUnsentError(error) ?? failed);
    },
    refetch: () => refetchResearchJob(job.id),
  });
  const update = (body: Body<'updateResearchJob'>) =>
    run(async () => {
      await callServer('updateResearchJob', { params: { researchJobId: job.id }, body });
      // Keep a title that was typed meanwhile.
      if ('title' in body) setTitle((now) => (now.trim() === body.title ? '' : now));
      showToast('任务信息已更新');
    });
  const saveTitle = () => update({ title: title.trim() });

  return (
    <Card title="管理">
      <Field
        label="研究任务标题"
        placeholder={titleOf(job)}
        value={title}
        onChangeText={setTitle}
        onSubmit={saveTitle}
      />
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing[2] }}>
        <ActionButton variant="quiet" label="保存标题" busy={pending && '更新中'} onPress={saveTitle} />
        <ActionButton
          variant="quiet"
          label={job.isPinned ? '取消置顶' : '置顶任务'}
          disabled={pending}
          onPress={() => update({ isPinned: !job.isPinned })}
        />
      </View>
    </Card>
  );
}
