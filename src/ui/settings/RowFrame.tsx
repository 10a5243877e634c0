import type { ReactNode } from 'react';
import { View, type ViewStyle } from 'react-native';
import { Icon, type IconGlyph, Text } from '@/ui/primitives';
import { typography, useTheme } from '@/ui/theme';
import { ROW_DIVIDER } from './SettingsGroup';

export interface RowProps {
  icon?: IconGlyph;
  label: string;
  hint?: string;
}

export type ValueLayout = 'stacked' | 'fixed-title' | 'flexible';

const TITLE_COLUMN: Record<ValueLayout, ViewStyle> = {
  stacked: { alignSelf: 'stretch' },
  'fixed-title': { width: 6 * typography('body').fontSize, flexShrink: 0 },
  flexible: { flex: 1, minWidth: 0 },
};

interface RowFrameProps extends RowProps {
  right?: ReactNode;
  valueLayout?: ValueLayout;
}

/**
 * The layout that all rows of a settings group share: the icon, the label with its hint, and the row's own part at the
 * right.
 */
export function RowFrame({ icon, label, hint, right, valueLayout = 'flexible' }: RowFrameProps) {
  const { colors, components, spacing } = useTheme();
  const stacked = valueLayout === 'stacked';
  return (
    <View
      style={[
        {
          minHeight: components.listItem.height,
          paddingVertical: 8,
          paddingHorizontal: spacing[3],
          gap: spacing[3],
          flexDirection: stacked ? 'column' : 'row',
          alignItems: stacked ? 'flex-start' : 'center',
          borderBottomColor: colors['border.hairline'],
          borderBottomWidth: ROW_DIVIDER,
        },
      ]}
    >
      {icon ? <Icon icon={icon} size={22} tone="secondary" /> : null}
      <View style={TITLE_COLUMN[valueLayout]}>
        <Text role="body">{label}</Text>
        {hint ? (
          <Text role="caption" tone="secondary">
            {hint}
          </Text>
        ) : null}
      </View>
      {right}
    </View>
  );
}
