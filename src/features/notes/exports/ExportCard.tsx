import { useState } from 'react';
import { View } from 'react-native';
import type { NotesExportJob } from '@/core/contract/records/notes';
import { formatZhDateTime } from '@/shell/zhDate';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { useTimeFormat } from '@/ui/hooks';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { minHitTarget, spacing } from '@/ui/theme';
import { exportStatusLabel, isFinished } from './exportStatus';

interface ExportCardProps {
  job: NotesExportJob;
  onShare: (job: NotesExportJob) => Promise<void>;
  onRefresh: (job: NotesExportJob) => Promise<void>;
}

export function ExportCard({ job, onShare, onRefresh }: ExportCardProps) {
  // Announces that the export is ready, and nothing when the list opens.
  const [wasQueued] = useState(job.status === 'NotesExportQueuedView');
  const sharing = useSingleAction();
  const refreshing = useSingleAction();
  const createdAt = useTimeFormat()(formatZhDateTime, job.createdAt);
  return (
    <Surface
      level="surface"
      radius="card"
      style={{ gap: spacing[3], marginHorizontal: spacing.pageMargin, padding: spacing.cardPadding }}
    >
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[3] }}>
        <View style={{ flex: 1, gap: spacing[1] }}>
          <Text role="headline" accessibilityLiveRegion={wasQueued ? 'polite' : undefined}>
            {exportStatusLabel(job)}
          </Text>
          {createdAt ? (
            <Text role="caption" tone="secondary" tabular>
              {`创建于 ${createdAt}`}
            </Text>
          ) : null}
        </View>
        {isFinished(job) ? null : (
          <Pressable44
            accessibilityLabel={`刷新导出 ${createdAt ?? ''}`}
            aria-disabled={refreshing.pending}
            onPress={() => refreshing.run(() => onRefresh(job))}
            style={{ minHeight: minHitTarget, justifyContent: 'center' }}
          >
            <Text role="caption" tone={refreshing.pending ? 'tertiary' : 'link'}>
              刷新状态
            </Text>
          </Pressable44>
        )}
      </View>
      {job.canRedeem ? (
        <ActionButton
          label="兑换下载"
          busy={sharing.pending && '请稍候…'}
          onPress={() => sharing.run(() => onShare(job))}
        />
      ) : null}
    </Surface>
  );
}
