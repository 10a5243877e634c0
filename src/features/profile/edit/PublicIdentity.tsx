import type { OwnMessagingProfile } from '@/core/contract/records/profile';
import { useFlag } from '@/core/services';
import { pushPage } from '@/shell/openScreen';
import { useAction } from '@/ui/form/useAction';
import { useTimeFormat } from '@/ui/hooks';
import { QrCodeIcon } from '@/ui/primitives/icons';
import { NavRow, SettingsGroup, SwitchRow, ValueRow } from '@/ui/settings';
import { describeWriteError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';
import { qrPage } from '../qr/qrPage';
import { nextIdChange } from './profileDraft';
import { updateOwnProfile } from './updateOwnProfile';

/** How other users find and see the user. */
export function PublicIdentity({ profile }: { profile: OwnMessagingProfile }) {
  const { uniqueId, uniqueIdCanChangeAt, avatar, publicProfileEnabled } = profile;
  const hasSwitch = useFlag('messaging_public_profile');
  const hasCode = useFlag('messaging_profile_qr');
  const { pending, run } = useAction({
    onError: (error) => showToast(describeWriteError(error, '保存失败，请检查后重试')),
  });
  const format = useTimeFormat();

  const setPublic = (next: boolean) =>
    run(async () => {
      await updateOwnProfile({ publicProfileEnabled: next });
      showToast('已保存');
    });

  return (
    <SettingsGroup title="公开身份">
      <ValueRow
        label="唯一 ID"
        value={uniqueId ? `@${uniqueId}` : '未设置'}
        hint={`下次可修改：${format(nextIdChange, uniqueIdCanChangeAt)}`}
      />
      <ValueRow
        label="头像"
        value={avatar.url ? '已设置' : '默认'}
        hint="暂不支持在 App 内修改，请在网页版设置"
      />
      {hasSwitch ? (
        <SwitchRow
          label="公开主页"
          hint="开启后他人可通过你的公开主页链接访问"
          value={publicProfileEnabled}
          disabled={pending}
          onValueChange={setPublic}
        />
      ) : null}
      {hasCode ? (
        <NavRow icon={QrCodeIcon} label="我的二维码" onPress={() => pushPage(qrPage('my-code'))} />
      ) : null}
    </SettingsGroup>
  );
}
