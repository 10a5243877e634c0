import { callServer } from '@/core/callServer';
import type { InitialDmAccess, MessagingSettings } from '@/core/contract/records/messaging';
import { useAction } from '@/ui/form/useAction';
import { SettingsGroup, SwitchRow, ValueRow } from '@/ui/settings';
import { describeWriteError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';
import { saveSettings } from './saveSettings';

/** Whether users without a conversation may write to this user. */
export function WhoMayWrite({ access }: { access: MessagingSettings['initialDmAccess'] }) {
  const { pending, run } = useAction({
    onError: (error) => showToast(describeWriteError(error, '保存失败，请重试')),
  });

  const allowStrangers = (allowed: boolean) =>
    run(async () => {
      const body: { initialDmAccess: InitialDmAccess } = { initialDmAccess: allowed ? 'open' : 'nobody' };
      await saveSettings('getMessagingSettings', body, () => callServer('updateMessagingSettings', { body }));
    });

  return (
    <SettingsGroup title="谁能私信我">
      <SwitchRow
        label="允许陌生人发起私信"
        hint="关闭后只有已有会话的人能联系你"
        value={access === 'open'}
        disabled={pending}
        onValueChange={allowStrangers}
      />
      <ValueRow label="拉黑与举报" value="在会话内操作" hint="举报记录仅服务端可见，不会通知对方" />
    </SettingsGroup>
  );
}
