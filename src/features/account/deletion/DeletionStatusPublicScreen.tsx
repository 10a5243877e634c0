import type { ReactNode } from 'react';
import { usePublicQuery } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { MeScreen } from '@/shell/MeScreen';
import { formatZhDateTime } from '@/shell/zhDate';
import { useTimeFormat } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { InfoBlock, SettingsGroup, ValueRow } from '@/ui/settings';
import { QueryStatus } from '@/ui/state';
import { spacing } from '@/ui/theme';

const STATUS_LABELS: Record<string, string> = {
  pending: '宽限期内（可撤销）',
  processing: '处理中',
  completed: '已完成',
  cancelled: '已撤销',
};

/** Needs only the ID of the request, so it also works after the account has been deleted. */
export function DeletionStatusPublicScreen({ requestId }: { requestId: string }) {
  const isOn = useFlag('account_deletion');
  return (
    <MeScreen title="账号删除状态" testID="ACCOUNT_DELETION_STATUS_PUBLIC">
      <SettingsGroup title="请求">
        <ValueRow label="请求号" value={requestId} fixedTitle />
      </SettingsGroup>
      {isOn ? (
        <DeletionStatus key={requestId} requestId={requestId} />
      ) : (
        <InfoBlock
          title="状态查询尚未开放"
          lines={[
            '当前构建未包含账号删除状态查询。',
            '可用构建可匿名查询请求状态与时间线，不含任何个人信息。',
          ]}
        />
      )}
      <SmallNote>本页无需登录，也不展示任何个人信息。</SmallNote>
    </MeScreen>
  );
}

const SmallNote = ({ children }: { children: ReactNode }) => (
  <Text role="micro" tone="tertiary" style={{ paddingHorizontal: spacing.pageMargin }}>
    {children}
  </Text>
);

function DeletionStatus({ requestId }: { requestId: string }) {
  const query = usePublicQuery('getPublicAccountDeletionStatus', { params: { requestId }, staleTime: 0 });
  const { data } = query;
  const format = useTimeFormat();
  if (!data) {
    return (
      <QueryStatus
        query={query}
        loading="查询中"
        // Hide the ID of the failed call: the page already shows the ID of the deletion request.
        failed={{ title: '暂时无法查询，请稍后再试', hint: undefined, requestId: null }}
      />
    );
  }
  const time = (value: string | null) => format(formatZhDateTime, value) ?? '—';
  return (
    <SettingsGroup title="状态">
      <ValueRow label="当前状态" value={STATUS_LABELS[data.status] ?? data.status} fixedTitle />
      <ValueRow label="申请时间" value={time(data.requestedAt)} fixedTitle />
      <ValueRow label="预计清除" value={time(data.scheduledPurgeAt)} fixedTitle />
      <ValueRow label="完成时间" value={time(data.completedAt)} fixedTitle />
    </SettingsGroup>
  );
}
