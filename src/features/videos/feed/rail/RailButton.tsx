import { type AccessibilityState, StyleSheet } from 'react-native';
import { Icon, type IconGlyph, Pressable44, Text } from '@/ui/primitives';
import { hitTarget, spacing } from '@/ui/theme';
import { SymbolDisc } from '../../player/SymbolDisc';
import { MIN_TOUCH_TARGET } from '../../player/stageGeometry';

interface RailButtonProps {
  icon: IconGlyph;
  caption: string;
  a11y: string;
  onPress: () => void;
  /** For a button that turns something on and off: whether it is on. */
  selected?: boolean;
}

export function RailButton({ icon, caption, a11y, onPress, selected }: RailButtonProps) {
  const state: AccessibilityState | undefined = selected === undefined ? undefined : { selected };
  return (
    <Pressable44 accessibilityLabel={a11y} accessibilityState={state} onPress={onPress} style={railItemStyle}>
      {selected ? (
        <SymbolDisc size={DISC} style={{ margin: -spacing[1] / 2 }}>
          <Icon icon={icon} size={hitTarget.iconActionBar} tone="playing" />
        </SymbolDisc>
      ) : (
        <Icon icon={icon} size={hitTarget.iconActionBar} />
      )}
      {/* Small text in another colour would be hard to read on a grey video. */}
      <Text role="micro" numberOfLines={1} tabular>
        {caption}
      </Text>
    </Pressable44>
  );
}

/** The disc extends beyond the symbol, without moving the caption. */
const DISC = hitTarget.iconActionBar + spacing[1];

/** The buttons fill the whole column, so that a touch between two of them still hits one. */
export const railItemStyle = StyleSheet.create({
  item: {
    flexGrow: 1,
    width: 56,
    minHeight: MIN_TOUCH_TARGET,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing[1],
  },
}).item;
