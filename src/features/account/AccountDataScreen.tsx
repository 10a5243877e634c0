import { useFlag } from '@/core/services';
import { useDeletionPending } from '@/core/session/gatewayStore';
import { useMe, useMyEmail, useResendVerification } from '@/features/me/useMe';
import { MeScreen } from '@/shell/MeScreen';
import { pushScreen } from '@/shell/openScreen';
import { RequireSession } from '@/shell/session/RequireSession';
import { formatZhDate } from '@/shell/zhDate';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { useTimeFormat } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { InfoBlock, NavRow, SettingsGroup, ValueRow } from '@/ui/settings';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { AppleIdentitySettings } from './security/AppleIdentitySettings';
import { shareAccountData } from './shareAccountData';

export const AccountDataScreen = () => (
  <MeScreen title="数据与账号" testID="ACCOUNT_DATA">
    <RequireSession reason="登录后管理数据与账号">
      <AccountDataBody />
    </RequireSession>
  </MeScreen>
);

function AccountDataBody() {
  const hasExport = useFlag('account_data_export');
  const hasDeletion = useFlag('account_deletion');
  return (
    <>
      <AppleIdentitySettings />
      <AccountRows />
      {hasExport ? <ExportRow /> : null}
      {hasDeletion ? (
        <SettingsGroup title="账号删除">
          <DeletionRow />
        </SettingsGroup>
      ) : null}
      {hasExport ? (
        <InfoBlock
          lines={[
            '导出内容包含账号资料、积分余额与最近 1000 笔流水、推荐与订阅事实；完整流水请在钱包页查看。',
          ]}
        />
      ) : null}
      {hasDeletion ? (
        <Text role="micro" tone="tertiary" style={{ paddingHorizontal: spacing.pageMargin }}>
          「退出登录」不等于删除账号。删除必须走上面的删除流程。
        </Text>
      ) : null}
    </>
  );
}

function DeletionRow() {
  const deletion = useDeletionPending();
  const format = useTimeFormat();
  const open = () => pushScreen('ACCOUNT_DELETE');
  if (!deletion) return <NavRow label="删除账号" hint="查看删除流程与影响" onPress={open} />;
  if (deletion.status === 'processing') {
    return <NavRow label="账号删除处理中" hint="不可撤销" onPress={open} />;
  }
  const date = format(formatZhDate, deletion.scheduledPurgeAt) ?? '稍后';
  return <NavRow label={`账号将于 ${date} 删除`} hint="查看或撤销删除申请" onPress={open} />;
}

function AccountRows() {
  const { data: me } = useMe();
  const email = useMyEmail();
  const { resend, pending } = useResendVerification();
  return (
    <SettingsGroup title="账号">
      <ValueRow label="邮箱" value={email ?? '—'} fixedTitle />
      {me && !me.emailVerified ? (
        <NavRow
          label="重新发送验证邮件"
          hint={pending ? '正在发送…' : '打开邮件验证后回到 App 刷新'}
          busy={pending}
          onPress={resend}
        />
      ) : (
        <ValueRow label="邮箱验证" value={me ? '已验证' : '—'} />
      )}
      <NavRow label="修改密码" hint="通过邮箱重置" onPress={() => pushScreen('AUTH_FORGOT_PASSWORD')} />
      <ValueRow label="已登录设备" value="最多 5 台" hint="超出后最早的设备会被登出" />
    </SettingsGroup>
  );
}

function ExportRow() {
  const { pending, run } = useSingleAction();
  const share = () =>
    run(async () => {
      const message = await shareAccountData();
      if (message) showToast(message);
    });
  return (
    <SettingsGroup title="数据">
      <NavRow
        label="导出我的数据"
        hint={pending ? '正在导出…' : '每小时最多 3 次'}
        busy={pending}
        onPress={share}
      />
    </SettingsGroup>
  );
}
