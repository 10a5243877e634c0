import { Pressable, StyleSheet, Text } from 'react-native';
import { lightTheme } from '@/ui/theme';
import { FullPageNotice } from './FullPageNotice';

interface SafeStartupFailureProps {
  title: string;
  detail: string;
  onRetry: () => void;
}

/** Uses neither the theme nor any other provider, because one of them may be what has failed. */
export function SafeStartupFailure({ title, detail, onRetry }: SafeStartupFailureProps) {
  return (
    <FullPageNotice isAlert>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.detail}>{detail}</Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="重试启动"
        onPress={onRetry}
        style={({ pressed }) => [styles.button, pressed && styles.pressed]}
      >
        <Text style={styles.label}>重试</Text>
      </Pressable>
    </FullPageNotice>
  );
}

export function BootstrapStorageFailureScreen({ onRetry }: Pick<SafeStartupFailureProps, 'onRetry'>) {
  return (
    <SafeStartupFailure
      title="无法安全启动"
      detail="本机安全存储暂时不可用。为保护账号，应用没有连接服务。"
      onRetry={onRetry}
    />
  );
}

const { colors, spacing } = lightTheme;

const styles = StyleSheet.create({
  title: {
    fontSize: 22,
    lineHeight: 28,
    fontWeight: '700',
    textAlign: 'center',
    color: colors['text.primary'],
  },
  detail: { fontSize: 16, lineHeight: 24, textAlign: 'center', color: colors['text.secondary'] },
  button: {
    minHeight: 44,
    minWidth: 120,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing[4],
    borderRadius: 12,
    backgroundColor: colors['primary.fill'],
  },
  pressed: { opacity: 0.6 },
  label: { fontSize: 16, lineHeight: 22, color: colors['text.inverse'] },
});
