import { useState } from 'react';
import { View } from 'react-native';
import { getReleaseContext } from '@/core/config/buildConfig';
import { FLAG_COUNT, FLAG_KEYS, flagSnapshot } from '@/core/config/flags';
import { services } from '@/core/services';
import { Icon, Text } from '@/ui/primitives';
import { InfoIcon } from '@/ui/primitives/icons';
import { CopyableIdRow, copyText, SettingsGroup, ValueRow } from '@/ui/settings';
import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { buildDiagnosticsReport, maskInstallId } from './report';

export function TechnicalDetails({ health }: { health: string }) {
  const { config, flags, session } = services();
  const { apiOrigin, profile } = config;
  const [release] = useState(() => getReleaseContext(config));
  const [showsInstallId, setShowsInstallId] = useState(false);
  const installId = session.getInstallId();
  const isOn = flagSnapshot(flags);
  const enabledFlags = FLAG_KEYS.filter((key) => isOn[key]);

  const copyReport = () =>
    copyText(
      buildDiagnosticsReport({
        release,
        apiOrigin,
        profile,
        installId,
        health,
        enabledFlags,
        totalFlags: FLAG_COUNT,
      }),
      '已复制完整诊断',
    );

  return (
    <View testID="APP_DIAGNOSTICS_TECHNICAL" style={{ gap: spacing[4] }}>
      <ScreenshotWarning />
      <SettingsGroup title="技术信息">
        <ValueRow label="环境" value={`${release.environment} · ${profile}`} fixedTitle />
        <ValueRow label="API" value={apiOrigin} fixedTitle />
        <ValueRow
          label="契约"
          value={`${release.contractsVersion} · ${release.documentVersion}`}
          fixedTitle
        />
        <CopyableIdRow label="修订" value={release.gitRevision} />
        <ValueRow
          label="Install ID"
          value={showsInstallId ? installId : maskInstallId(installId)}
          fixedTitle
        />
      </SettingsGroup>
      <View style={{ gap: spacing[2], paddingHorizontal: spacing.pageMargin }}>
        <ActionButton
          variant="quiet"
          label={showsInstallId ? '隐藏完整 Install ID' : '显示完整 Install ID'}
          onPress={() => setShowsInstallId(!showsInstallId)}
        />
        <ActionButton label="复制完整诊断" onPress={copyReport} />
      </View>
      <SettingsGroup title="开关">
        <ValueRow
          label="已开启"
          value={`${enabledFlags.length} / ${FLAG_COUNT}`}
          hint={enabledFlags.join(' · ')}
        />
      </SettingsGroup>
    </View>
  );
}

const WARNING = '技术信息含本机安装标识与服务配置，截图分享可能暴露安装标识。';

const ScreenshotWarning = () => (
  <View
    accessible
    accessibilityRole="summary"
    accessibilityLabel={WARNING}
    style={{ flexDirection: 'row', gap: spacing[2], paddingHorizontal: spacing.pageMargin }}
  >
    <Icon icon={InfoIcon} size={16} tone="secondary" />
    <Text role="caption" tone="secondary" style={{ flex: 1 }}>
      {WARNING}
    </Text>
  </View>
);
