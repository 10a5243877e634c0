import { ScrollView, StyleSheet, View } from 'react-native';
import { useRouteFocused } from '@/core/navigation';
import { services } from '@/core/services';
import { Failure, Headline } from '@/ui/form';
import { Icon, Text } from '@/ui/primitives';
import { CameraIcon } from '@/ui/primitives/icons';
import { ActionButton, LoadingState } from '@/ui/state';
import { components, radius, spacing, useTheme } from '@/ui/theme';
import { WebQrChallenge } from '../webLogin/WebQrChallenge';
import { ProfileQrCamera } from './ProfileQrCamera';
import { useCameraPermission } from './useCameraPermission';
import { useScan } from './useScan';

export function ScanMode() {
  const { colors } = useTheme();
  const isFocused = useRouteFocused();
  const permission = useCameraPermission(isFocused);
  const { scan, read, show, resume } = useScan(isFocused);

  if (scan.webLogin) {
    return (
      <WebQrChallenge
        key={scan.webLogin}
        transactionId={scan.webLogin}
        exitAction={{ label: '继续扫描', onPress: resume }}
        onContinue={resume}
        onFinished={(message) => show({ state: 'done', message, isDecided: true })}
      />
    );
  }
  return (
    <ScrollView contentContainerStyle={styles.page}>
      {permission.state === null ? (
        <LoadingState label="检查相机权限" rows={1} />
      ) : permission.state === 'granted' ? (
        <View style={[styles.frame, { borderColor: colors['text.primary'] }]}>
          <ProfileQrCamera
            active={isFocused && scan.state === 'open'}
            onQrCode={read}
            onFailure={(message) => show({ state: 'done', message })}
          />
          {scan.state === 'busy' ? <LoadingState label="正在打开私信" rows={0} /> : null}
        </View>
      ) : (
        <PermissionPanel isBlocked={permission.state === 'blocked'} onRequest={permission.request} />
      )}
      {scan.isDecided ? (
        <Headline>{scan.message}</Headline>
      ) : (
        <Failure centred>{scan.message ?? null}</Failure>
      )}
      {scan.state === 'done' ? <ActionButton variant="quiet" label="继续扫描" onPress={resume} /> : null}
    </ScrollView>
  );
}

interface PermissionPanelProps {
  /** The system does not show its permission dialog any more. */
  isBlocked: boolean;
  onRequest: () => void;
}

function PermissionPanel({ isBlocked, onRequest }: PermissionPanelProps) {
  return (
    <View style={styles.panel}>
      <Icon icon={CameraIcon} size={32} />
      <Text role="headline" align="center">
        需要相机权限才能扫描个人二维码
      </Text>
      <Text role="caption" tone="secondary" align="center">
        {isBlocked
          ? '系统已不再询问相机权限。请在「设置 › 应用 › Quillspire › 权限 › 相机」中开启，返回本页会自动生效。'
          : '画面只在本机识别，不会保存或上传。'}
      </Text>
      {isBlocked ? (
        <ActionButton label="前往系统设置" onPress={() => services().platform.permissions.openSettings()} />
      ) : (
        <ActionButton label="允许相机" onPress={onRequest} />
      )}
      <Text role="caption" tone="secondary" align="center">
        不想开相机？点右上角或下方的「我的二维码」让对方扫。
      </Text>
    </View>
  );
}

const FRAME = components.profileQrScanner.scanner.frame;

const styles = StyleSheet.create({
  page: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing[4],
    padding: spacing.pageMargin,
  },
  frame: { width: FRAME, height: FRAME, overflow: 'hidden', borderWidth: 2, borderRadius: radius.card },
  panel: { alignItems: 'center', gap: spacing[3] },
});
