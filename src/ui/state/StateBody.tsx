import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { spacing, useTheme } from '@/ui/theme';

interface StateBodyProps {
  fullscreen?: boolean;
  /** Buttons below the text. */
  actions?: ReactNode;
  children: ReactNode;
}

/**
 * The layout of a message that replaces some content. With `fullscreen`, it has a background and keeps clear of the
 * system bars.
 */
export function StateBody({ fullscreen = false, actions, children }: StateBodyProps) {
  const { colors } = useTheme();
  const body = (
    <View style={styles.body}>
      {children}
      {actions ? <View style={styles.actions}>{actions}</View> : null}
    </View>
  );
  if (!fullscreen) return body;
  return (
    <SafeAreaView edges={['top', 'bottom']} style={{ flex: 1, backgroundColor: colors['bg.canvas'] }}>
      {body}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  body: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing[2],
    padding: spacing.pageMargin,
  },
  actions: { alignItems: 'center', gap: spacing[3], marginTop: spacing[2] },
});
