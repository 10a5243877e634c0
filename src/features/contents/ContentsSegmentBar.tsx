import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { components, minHitTarget, radius, spacing, useTheme } from '@/ui/theme';
import { CONTENTS_SEGMENTS, type ContentsSegment, type ContentsSegmentKey, goToSegment } from './segments';

const SHOWN = CONTENTS_SEGMENTS.filter(({ label }) => label !== null);
/** The longest label has a quarter of the phone's width. */
const LARGEST_TEXT = 1.2;

/** The contents tab's segments, the shown one marked. */
export function ContentsSegmentBar({ active }: { active: ContentsSegmentKey }) {
  const { colors } = useTheme();
  const activeIndex = SHOWN.findIndex(({ key }) => key === active);
  return (
    <View accessibilityRole="tablist" style={[styles.bar, { backgroundColor: colors['input.bg'] }]}>
      {SHOWN.map((segment, index) => {
        const isBesideActive = index === activeIndex || index - 1 === activeIndex;
        const line = isBesideActive ? 'transparent' : colors['border.hairline'];
        return (
          <Fragment key={segment.key}>
            {index > 0 ? <View aria-hidden style={[styles.line, { backgroundColor: line }]} /> : null}
            <Cell segment={segment} isActive={index === activeIndex} />
          </Fragment>
        );
      })}
    </View>
  );
}

function Cell({ segment, isActive }: { segment: ContentsSegment; isActive: boolean }) {
  const { scheme } = useTheme();
  const isDark = scheme === 'dark';
  return (
    <Pressable44
      accessibilityRole="tab"
      aria-selected={isActive}
      hitSlop={TOUCH_SLOP}
      onPress={() => {
        if (!isActive) goToSegment(segment);
      }}
      style={styles.cell}
    >
      <Surface
        level={isDark ? 'elevated' : 'canvas'}
        hairline={isActive && isDark ? 'all' : 'none'}
        radius="chip"
        style={[styles.face, !isActive && styles.clear]}
      >
        <Text
          role="micro"
          tone={isActive ? 'primary' : 'secondary'}
          numberOfLines={1}
          maxFontSizeMultiplier={LARGEST_TEXT}
        >
          {segment.label}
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
    marginHorizontal: spacing.pageMargin,
    padding: INSET,
    borderRadius: radius.segment,
  },
  line: { width: 1, height: 16 },
  cell: { flex: 1 },
  face: { height: height - 2 * INSET, alignItems: 'center', justifyContent: 'center' },
  clear: { backgroundColor: 'transparent' },
});
