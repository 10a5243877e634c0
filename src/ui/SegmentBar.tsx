import { Fragment } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Pressable44, Surface, Text } from './primitives';
import { components, minHitTarget, radius, useTheme } from './theme';

/** The longest label has to fit into a quarter of the phone's width. */
const LARGEST_TEXT = 1.1;

interface SegmentBarProps<Value> {
  /** Tells screen readers what the options are for. */
  label?: string;
  options: readonly { value: Value; label: string }[];
  value: Value;
  /** Also called when the selected option is pressed. */
  onChange: (value: Value) => void;
  style?: StyleProp<ViewStyle>;
}

/** Shows a few options side by side, one of which is selected. */
export function SegmentBar<Value extends string>({
  label,
  options,
  value,
  onChange,
  style,
}: SegmentBarProps<Value>) {
  const { colors } = useTheme();
  const chosen = options.findIndex((option) => option.value === value);
  return (
    <View
      accessibilityRole="tablist"
      accessibilityLabel={label}
      style={[styles.bar, { backgroundColor: colors['input.bg'] }, style]}
    >
      {options.map((option, index) => {
        const isBesideChosen = index === chosen || index - 1 === chosen;
        const line = isBesideChosen ? 'transparent' : colors['border.hairline'];
        return (
          <Fragment key={option.value}>
            {index > 0 ? <View aria-hidden style={[styles.line, { backgroundColor: line }]} /> : null}
            <Segment
              label={option.label}
              isChosen={index === chosen}
              onPress={() => onChange(option.value)}
            />
          </Fragment>
        );
      })}
    </View>
  );
}

function Segment({ label, isChosen, onPress }: { label: string; isChosen: boolean; onPress: () => void }) {
  const { scheme } = useTheme();
  const isDark = scheme === 'dark';
  return (
    <Pressable44
      accessibilityRole="tab"
      aria-selected={isChosen}
      hitSlop={TOUCH_SLOP}
      onPress={onPress}
      style={styles.cell}
    >
      <Surface
        level={isDark ? 'elevated' : 'canvas'}
        hairline={isChosen && isDark ? 'all' : 'none'}
        radius="chip"
        style={[styles.face, !isChosen && styles.clear]}
      >
        <Text
          role="caption"
          tone={isChosen ? 'primary' : 'secondary'}
          numberOfLines={1}
          maxFontSizeMultiplier={LARGEST_TEXT}
        >
          {label}
        </Text>
      </Surface>
    </Pressable44>
  );
}

const { height } = components.segmentedControl;
const INSET = 2;
const slop = (minHitTarget - height) / 2 + INSET;
const TOUCH_SLOP = { top: slop, bottom: slop };

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    height,
    padding: INSET,
    borderRadius: radius.segment,
  },
  line: { width: 1, height: 16 },
  cell: { flex: 1 },
  face: {
    height: height - 2 * INSET,
    alignItems: 'center',
    justifyContent: 'center',
    // The longest label only just fits, even inside the border of the selected segment.
    paddingHorizontal: INSET,
  },
  clear: { backgroundColor: 'transparent' },
});
