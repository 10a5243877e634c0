import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';

interface DrawerHeaderProps {
  title: string;
  /** Stands at the end of the row. */
  action?: ReactNode;
}

export function DrawerHeader({ title, action }: DrawerHeaderProps) {
  return (
    <View style={styles.row}>
      <Text role="title2" accessibilityRole="header" numberOfLines={2} style={styles.title}>
        {title}
      </Text>
      {action}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: spacing[3],
    minHeight: minHitTarget,
    paddingVertical: spacing[1],
    paddingHorizontal: spacing.pageMargin,
  },
  title: { flexShrink: 1 },
});
