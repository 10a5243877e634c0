import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { ChevronDownIcon, ChevronRightIcon } from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';
import { RowFrame, type RowProps } from './RowFrame';

export function RowChevron({ down = false }: { down?: boolean }) {
  const { components } = useTheme();
  return (
    <Icon
      icon={down ? ChevronDownIcon : ChevronRightIcon}
      size={components.listItem.chevron}
      tone="tertiary"
    />
  );
}

/** The right end of a row that can be pressed. It contains, for example, a value, a badge and an arrow. */
export function RowTrail({ children }: { children: ReactNode }) {
  const { spacing } = useTheme();
  return <View style={[styles.trail, { gap: spacing[2] }]}>{children}</View>;
}

interface NavRowProps extends RowProps {
  /** For a row that opens a web page. */
  isLink?: boolean;
  /** The action is in progress. */
  busy?: boolean;
  onPress: () => void;
  value?: string;
  badge?: ReactNode;
}

/** A row that opens another screen. */
export function NavRow({ isLink = false, busy = false, onPress, value, badge, ...row }: NavRowProps) {
  return (
    <Pressable44
      accessibilityRole={isLink ? 'link' : 'button'}
      accessibilityLabel={row.label}
      accessibilityHint={row.hint}
      aria-busy={busy}
      disabled={busy}
      onPress={onPress}
    >
      <RowFrame
        {...row}
        right={
          <RowTrail>
            {badge}
            {value ? (
              <Text role="caption" tone="secondary" numberOfLines={1} style={styles.value}>
                {value}
              </Text>
            ) : null}
            <RowChevron />
          </RowTrail>
        }
      />
    </Pressable44>
  );
}

interface DisclosureRowProps extends RowProps {
  expanded: boolean;
  onPress: () => void;
}

/** A row that expands or collapses the section below it. */
export function DisclosureRow({ expanded, onPress, ...row }: DisclosureRowProps) {
  return (
    <Pressable44
      accessibilityLabel={row.label}
      accessibilityHint={row.hint}
      aria-expanded={expanded}
      onPress={onPress}
    >
      <RowFrame {...row} right={<RowChevron down={expanded} />} />
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  // A long value shrinks before the label does.
  trail: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, maxWidth: '60%' },
  value: { flexShrink: 1, textAlign: 'right' },
});
