import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useMenuEntry } from '@/shell/popover';
import { Icon, type IconGlyph, Pressable44, Text } from '@/ui/primitives';
import { spacing, useTheme } from '@/ui/theme';

export const TILE = { width: 60, height: 64 };
const BOX = 56;

export interface IconTileProps {
  icon: IconGlyph;
  label: string;
  /** For when `label` is too short to be understood alone. */
  accessibilityLabel?: string;
  /** Shows the icon in a box. */
  boxed?: boolean;
  /** The action is running, and further presses do nothing. */
  busy?: boolean;
  testID?: string;
  onPress: () => void;
}

export function IconTile({
  icon,
  label,
  accessibilityLabel,
  boxed = false,
  busy = false,
  testID,
  onPress,
}: IconTileProps) {
  const { colors, radius } = useTheme();
  return (
    <Pressable44
      ref={useMenuEntry()}
      accessibilityLabel={accessibilityLabel ?? label}
      accessibilityState={{ busy, disabled: busy }}
      disabled={busy}
      testID={testID}
      onPress={onPress}
      style={[styles.tile, boxed ? styles.boxed : TILE_STYLE]}
    >
      {boxed ? (
        <View
          style={[
            styles.box,
            {
              backgroundColor: colors['bg.surface'],
              borderColor: colors['border.hairline'],
              borderRadius: radius.card,
            },
          ]}
        >
          <Icon icon={icon} size={28} />
        </View>
      ) : busy ? (
        <ActivityIndicator color={colors['text.secondary']} />
      ) : (
        <Icon icon={icon} />
      )}
      <Text
        role={boxed ? 'caption' : 'micro'}
        tone="secondary"
        align="center"
        numberOfLines={boxed ? undefined : 2}
      >
        {label}
      </Text>
    </Pressable44>
  );
}

const TILE_STYLE = { width: TILE.width, minHeight: TILE.height };

const styles = StyleSheet.create({
  tile: { alignItems: 'center', justifyContent: 'center', gap: spacing[1] },
  boxed: { flex: 1 },
  box: { width: BOX, height: BOX, alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
});
