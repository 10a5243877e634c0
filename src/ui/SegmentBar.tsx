import { Fragment } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useFontScale } from './hooks/useFontScale';
import { Pressable44, Surface, Text } from './primitives';
import { components, minHitTarget, radius, useTheme } from './theme';

/** Up to this text size, all segments fit into one row and have the same width. */
const LARGEST_SINGLE_ROW = 1.1;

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
  const wraps = useFontScale() > LARGEST_SINGLE_ROW;
  const chosen = options.findIndex((option) => option.value === value);
  return (
    <View
      accessibilityRole="tablist"
      accessibilityLabel={label}
      style={[styles.bar, wraps && styles.rows, { backgroundColor: colors['input.bg'] }, style]}
    >
      {options.map((option, index) => {
        const isBesideChosen = index === chosen || index - 1 === chosen;
        const line = isBesideChosen ? 'transparent' : colors['border.hairline'];
        return (
          <Fragment key={option.value}>
            {index > 0 && !wraps ? (
              <View aria-hidden style={[styles.line, { backgroundColor: line }]} />
            ) : null}
            <Segment
              label={option.label}
              isChosen={index === chosen}
              wraps={wraps}
              onPress={() => onChange(option.value)}
            />
          </Fragment>
        );
      })}
    </View>
  );
}

interface SegmentProps {
  label: string;
  isChosen: boolean;
  wraps: boolean;
  onPress: () => void;
}

function Segment({ label, isChosen, wraps, onPress }: SegmentProps) {
  const { scheme } = useTheme();
  const isDark = scheme === 'dark';
  return (
    <Pressable44
      accessibilityRole="tab"
      aria-selected={isChosen}
      // When the options take several rows, larger touch areas would overlap.
      hitSlop={wraps ? undefined : TOUCH_SLOP}
      onPress={onPress}
      style={wraps ? styles.wrappingCell : styles.cell}
    >
      <Surface
        level={isDark ? 'elevated' : 'canvas'}
        hairline={isChosen && isDark ? 'all' : 'none'}
        radius="chip"
        style={[styles.face, wraps && styles.wideFace, !isChosen && styles.clear]}
      >
        <Text role="caption" tone={isChosen ? 'primary' : 'secondary'} numberOfLines={1}>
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
    minHeight: height,
    padding: INSET,
    borderRadius: radius.segment,
  },
  line: { width: 1, height: 16 },
  rows: { flexWrap: 'wrap', paddingVertical: 0 },
  cell: { flex: 1 },
  wrappingCell: { flexGrow: 1, minHeight: minHitTarget, justifyContent: 'center' },
  face: {
    minHeight: height - 2 * INSET,
    alignItems: 'center',
    justifyContent: 'center',
    // The longest label only just fits into a quarter of a small phone, even inside the border of the selected segment.
    paddingHorizontal: INSET,
  },
  // Up to a text size of 1.6, four options still fit into one row of most phones.
  wideFace: { minHeight: 40, paddingHorizontal: 6 },
  clear: { backgroundColor: 'transparent' },
});
