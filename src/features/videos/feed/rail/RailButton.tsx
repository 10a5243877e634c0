import { type AccessibilityState, StyleSheet } from 'react-native';
import { Icon, type IconGlyph, Pressable44, Text } from '@/ui/primitives';
import { hitTarget, spacing } from '@/ui/theme';
import { MIN_TOUCH_TARGET } from '../../player/stageGeometry';

interface RailButtonProps {
  icon: IconGlyph;
  caption: string;
  a11y: string;
  onPress: () => void;
  /** Given by a button that shows whether something is on. */
  selected?: boolean;
}

export function RailButton({ icon, caption, a11y, onPress, selected }: RailButtonProps) {
  const state: AccessibilityState | undefined = selected === undefined ? undefined : { selected };
  return (
    <Pressable44 accessibilityLabel={a11y} accessibilityState={state} onPress={onPress} style={railItemStyle}>
      <Icon icon={icon} size={hitTarget.iconActionBar} tone={selected ? 'playing' : 'primary'} />
      {/* Small words in any other colour would be lost on a grey picture. */}
      <Text role="micro" numberOfLines={1} tabular>
        {caption}
      </Text>
    </Pressable44>
  );
}

/** The items share the column's height, so that a thumb between two of them still hits one. */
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
