import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { goBack } from '@/shell/goBack';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { ChevronLeftIcon } from '@/ui/primitives/icons';
import { spacing } from '@/ui/theme';
import { usePageTitle } from './usePageTitle';

const SLOT = 32;
/** In a browser, a normal space would have no height. */
export const EMPTY_LINE = '\u00a0';

export interface MeScreenHeaderProps {
  /** Missing on a page that shows only a message. */
  title?: string;
  /** One line below the title. Its space is reserved while it is empty. */
  subtitle?: string;
  onBack?: () => void;
  /** Shown at the end of the bar. */
  action?: ReactNode;
}

export function MeScreenHeader({ title, subtitle, onBack = () => goBack(), action }: MeScreenHeaderProps) {
  const { top } = useSafeAreaInsets();
  const heading = usePageTitle(title);
  return (
    <Surface collapsable={false} hairline="bottom" style={{ paddingTop: top }}>
      <View style={styles.bar}>
        <View style={styles.slot}>
          <Pressable44 visualSize={SLOT} accessibilityLabel="返回" onPress={onBack}>
            <Icon icon={ChevronLeftIcon} />
          </Pressable44>
        </View>
        <View style={styles.title}>
          {title ? (
            <Text ref={heading} role="headline" align="center" numberOfLines={1} accessibilityRole="header">
              {title}
            </Text>
          ) : null}
          {subtitle === undefined ? null : (
            <Text role="micro" tone="secondary" align="center" numberOfLines={1}>
              {subtitle || EMPTY_LINE}
            </Text>
          )}
        </View>
        {/* Rendered even when empty, so that the title stays centred. */}
        <View style={[styles.slot, styles.end]}>{action}</View>
      </View>
    </Surface>
  );
}

const styles = StyleSheet.create({
  bar: { minHeight: 44, flexDirection: 'row', alignItems: 'center', paddingHorizontal: spacing[2] },
  slot: { minWidth: SLOT, alignItems: 'flex-start' },
  end: { alignItems: 'flex-end' },
  // Keeps two lines or large text away from the edges of the bar.
  title: { flex: 1, paddingVertical: spacing[1] },
});
