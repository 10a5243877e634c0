import type { AccountDeletionRequest } from '@/core/contract/records/account';
import { formatZhDate } from '@/shell/zhDate';
import { Failure, Form } from '@/ui/form';
import { useTimeFormat } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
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
    <Form>
      <Text role="headline">
        {canCancel
          ? `账号将于 ${format(formatZhDate, request.scheduledPurgeAt) ?? '稍后'} 删除`
          : '删除处理中，不可撤销'}
      </Text>
      <Failure>{state.error?.message ?? null}</Failure>
      {canCancel ? (
        <ActionButton variant="quiet" label="撤销删除申请" busy={pending && '正在撤销…'} onPress={cancel} />
      ) : null}
    </Form>
  );
}
