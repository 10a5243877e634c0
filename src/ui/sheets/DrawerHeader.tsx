import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';
import { WindowTitle } from './WindowTitle';

export interface DrawerHeaderProps {
  title: string;
  /** Smaller text after the title. */
  note?: string;
  /** What screen readers say instead of a note that is only a number. */
  spokenNote?: string;
  /** Shown at the end of the row. */
  action?: ReactNode;
}

export function DrawerHeader({ title, note, spokenNote, action }: DrawerHeaderProps) {
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <WindowTitle role="title2" numberOfLines={2} style={styles.title}>
          {title}
        </WindowTitle>
        {note ? (
          <Text role="caption" tone="secondary" tabular accessibilityLabel={spokenNote}>
            {note}
          </Text>
        ) : null}
      </View>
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
  texts: { flexDirection: 'row', alignItems: 'baseline', gap: spacing[2], flexShrink: 1 },
  title: { flexShrink: 1 },
});
