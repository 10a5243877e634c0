import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRouteFocused } from '@/core/navigation';
import { useFlag } from '@/core/services';
import { FailClosedScreen } from '@/shell/FailClosedScreen';
import { Page } from '@/shell/Page';
import { SystemBars } from '@/shell/SystemBars';
import { useAndroidBackHandler } from '@/shell/useAndroidBackHandler';
import { useBottomInset } from '@/ui/hooks';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { QrCodeIcon, ScanLineIcon } from '@/ui/primitives/icons';
import { spacing, ThemeScope } from '@/ui/theme';
import { MyCodeMode } from './qr/MyCodeMode';
import { ScanMode } from './qr/ScanMode';

type Mode = 'scan' | 'my-code';

const WORDS = {
  scan: { title: '扫描二维码', other: '我的二维码', otherAction: '显示我的二维码', icon: QrCodeIcon },
  'my-code': { title: '我的二维码', other: '扫描二维码', otherAction: '扫描二维码', icon: ScanLineIcon },
} as const;

export function ProfileQrScannerScreen({ initialMode = 'scan' }: { initialMode?: Mode }) {
  if (!useFlag('messaging_profile_qr')) return <FailClosedScreen />;
  return (
    <ThemeScope forceDark>
      <ProfileQrScannerBody initialMode={initialMode} />
    </ThemeScope>
  );
}

function ProfileQrScannerBody({ initialMode }: { initialMode: Mode }) {
  const [mode, setMode] = useState(initialMode);
  const bottom = useBottomInset();
  const { title, other, otherAction, icon } = WORDS[mode];
  const change = () => setMode(mode === 'scan' ? 'my-code' : 'scan');
  useAndroidBackHandler(() => {
    setMode(initialMode);
    return true;
  }, mode !== initialMode);
  return (
    <Page
      testID="MSG_PROFILE_QR_SCANNER"
      title={title}
      action={
        <Pressable44 accessibilityLabel={otherAction} visualSize={32} onPress={change}>
          <Icon icon={icon} />
        </Pressable44>
      }
    >
      {useRouteFocused() ? <SystemBars style="light" /> : null}
      <View style={{ flex: 1 }}>{mode === 'scan' ? <ScanMode /> : <MyCodeMode />}</View>
      <Pressable44
        accessibilityLabel={`切换到${other}`}
        accessibilityHint="切换二维码模式"
        onPress={change}
        style={[styles.change, { marginBottom: bottom }]}
      >
        <Icon icon={icon} />
        <Text role="callout">{other}</Text>
      </Pressable44>
    </Page>
  );
}

const styles = StyleSheet.create({
  change: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing[2] + 2,
  },
});
