import type { AccountDeletionRequest } from '@/core/contract/records/account';
import { formatZhDate } from '@/shell/zhDate';
import { useTimeFormat } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { QuietButton } from './QuietButton';
import type { AccountDeletionFlow } from './useAccountDeletion';

interface CurrentDeletionProps {
  request: AccountDeletionRequest;
  flow: AccountDeletionFlow;
}

export function CurrentDeletion({ request, flow: { state, pending, cancel } }: CurrentDeletionProps) {
  const format = useTimeFormat();
  if (state.step !== 'submitted' && state.step !== 'processing') return null;
  const canCancel = state.step === 'submitted';
  return (
    <>
      <Text role="headline" style={{ paddingHorizontal: spacing.pageMargin }}>
        {canCancel
          ? `账号将于 ${format(formatZhDate, request.scheduledPurgeAt) ?? '稍后'} 删除`
          : '删除处理中，不可撤销'}
      </Text>
      {canCancel ? <QuietButton label="撤销删除申请" busy={pending && '正在撤销…'} onPress={cancel} /> : null}
    </>
  );
}
