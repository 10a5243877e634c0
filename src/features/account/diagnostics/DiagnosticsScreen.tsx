import { useState } from 'react';
import { View } from 'react-native';
import { clearUserQueries } from '@/core/cache/queryClient';
import { callServer } from '@/core/callServer';
import { services } from '@/core/services';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { RequireSession } from '@/shell/session/RequireSession';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { Text } from '@/ui/primitives';
import { CopyableIdRow, DisclosureRow, SettingsGroup, ValueRow } from '@/ui/settings';
import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { TechnicalDetails } from './TechnicalDetails';

export const DiagnosticsScreen = () => (
  <Page title="诊断" testID="APP_DIAGNOSTICS">
    <RequireSession reason="登录后查看诊断信息">
      <DiagnosticsBody />
    </RequireSession>
  </Page>
);

function clearCache() {
  clearUserQueries(services().queryClient);
  showToast('已清除本机私有缓存');
}

function DiagnosticsBody() {
  const { appVersion, buildId, profile } = services().config;
  const [health, setHealth] = useState('未检查');
  const { pending, run } = useSingleAction();
  const [isOpen, setIsOpen] = useState(profile === 'development' || profile === 'fixture');

  const check = () =>
    run(async () => {
      setHealth('检查中…');
      setHealth(
        await callServer('getHealth').then(
          () => '正常',
          () => '不可达',
        ),
      );
    });

  return (
    <PageScroll>
      <SettingsGroup title="构建">
        <ValueRow label="版本" value={appVersion} fixedTitle />
        <CopyableIdRow label="构建号" value={buildId} />
        <ValueRow label="服务状态" value={health} fixedTitle />
      </SettingsGroup>
      <View style={{ gap: spacing[2], paddingHorizontal: spacing.pageMargin }}>
        <ActionButton variant="quiet" label="检查服务连通性" disabled={pending} onPress={check} />
        <ActionButton variant="quiet" label="清除本机缓存" onPress={clearCache} />
      </View>
      <SettingsGroup>
        <DisclosureRow
          label={isOpen ? '隐藏技术信息' : '显示技术信息'}
          expanded={isOpen}
          onPress={() => setIsOpen(!isOpen)}
        />
      </SettingsGroup>
      {isOpen ? <TechnicalDetails health={health} /> : null}
      <Text role="micro" tone="tertiary" style={{ paddingHorizontal: spacing.pageMargin }}>
        诊断信息不包含 token、请求体、消息正文或账号身份。
      </Text>
    </PageScroll>
  );
}
