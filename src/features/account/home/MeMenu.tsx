import { useFlag } from '@/core/services';
import { qrPage } from '@/features/profile/qr/qrPage';
import { useHasPush } from '@/features/push/useHasPush';
import { pushPage, pushScreen } from '@/shell/openScreen';
import {
  BellRingIcon,
  BookOpenIcon,
  InfoIcon,
  QrCodeIcon,
  ScanLineIcon,
  ShieldCheckIcon,
  SlidersIcon,
  SpeechBubblesIcon,
  StethoscopeIcon,
  TerminalIcon,
  UserCircleIcon,
  WalletIcon,
} from '@/ui/primitives/icons';
import { NavRow, SettingsGroup } from '@/ui/settings';
import { WALLET_TITLE } from '../wallet/walletTitle';
import { GuideRow } from './HelpRows';

/** Links to all settings whose features are switched on. */
export function MeMenu() {
  const hasProfile = useFlag('messaging_profile_edit');
  const hasQr = useFlag('messaging_profile_qr');
  const hasAi = useFlag('ai_features');
  const hasDrafts = useFlag('messaging_ai_drafts');
  const hasBlocking = useFlag('messaging_block_report');
  const hasPush = useHasPush();
  const hasKeys = useFlag('developer_api_keys_ui');
  return (
    <SettingsGroup>
      <NavRow icon={WalletIcon} label={WALLET_TITLE} onPress={() => pushScreen('WALLET_HOME')} />
      {hasProfile ? (
        <NavRow
          icon={UserCircleIcon}
          label="个人资料（公开身份）"
          onPress={() => pushScreen('MSG_PROFILE_EDIT')}
        />
      ) : null}
      {hasQr ? (
        <>
          <NavRow icon={QrCodeIcon} label="我的二维码" onPress={() => pushPage(qrPage('my-code'))} />
          <NavRow icon={ScanLineIcon} label="扫描二维码" onPress={() => pushPage(qrPage('scan'))} />
        </>
      ) : null}
      <NavRow icon={SlidersIcon} label="偏好设置" onPress={() => pushScreen('ACCOUNT_SETTINGS')} />
      <NavRow icon={BookOpenIcon} label="阅读与采集" onPress={() => pushScreen('READER_SETTINGS')} />
      {(hasDrafts && hasAi) || hasBlocking ? (
        <NavRow icon={SpeechBubblesIcon} label="消息与隐私" onPress={() => pushScreen('MSG_AI_SETTINGS')} />
      ) : null}
      {hasPush ? (
        <NavRow icon={BellRingIcon} label="通知" onPress={() => pushScreen('NOTIFICATION_SETTINGS')} />
      ) : null}
      <NavRow icon={ShieldCheckIcon} label="数据与账号" onPress={() => pushScreen('ACCOUNT_DATA')} />
      {hasKeys ? (
        <NavRow icon={TerminalIcon} label="开发者" onPress={() => pushScreen('ACCOUNT_API_KEYS')} />
      ) : null}
      <GuideRow />
      <NavRow icon={InfoIcon} label="帮助与关于" onPress={() => pushScreen('ABOUT')} />
      <NavRow icon={StethoscopeIcon} label="诊断" onPress={() => pushScreen('APP_DIAGNOSTICS')} />
    </SettingsGroup>
  );
}
