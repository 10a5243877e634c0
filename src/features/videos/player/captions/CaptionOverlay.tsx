import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useFontScale } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { scaledType } from '@/ui/primitives/scaledType';
import { useTheme } from '@/ui/theme';
import { type CaptionRoom, placeCaption } from './captionPlace';

/** A place for the caption in the stage, and the space that it has there. */
interface CaptionPlace extends CaptionRoom, Pick<ViewStyle, 'top' | 'bottom' | 'left' | 'right'> {}

interface CaptionOverlayProps {
  text: string;
  /** Has to end in "-line". The test IDs of the other elements start with the part before that. */
  testID: string;
  /** Whether screen readers read each new caption aloud. */
  isAnnounced?: boolean;
  /** The preferred place first. */
  places: readonly [CaptionPlace, ...CaptionPlace[]];
}

/** The current caption, in a bubble that is only as wide as the text needs. */
export function CaptionOverlay({ text, testID, isAnnounced, places }: CaptionOverlayProps) {
  const { colors, dynamicType, radius, spacing, typography } = useTheme();
  const fontScale = useFontScale();
  const type = typography('callout');
  const scale = Math.min(fontScale, dynamicType.uiMaxScale);
  const [paddingHorizontal, paddingVertical] = [spacing[2], spacing[1]];
  const withoutPadding = ({ width, height, ...sides }: CaptionPlace): CaptionPlace => ({
    ...sides,
    width: width - 2 * paddingHorizontal,
    height: height - 2 * paddingVertical,
  });
  const [first, ...others] = places;
  const { place, textScale, width } = placeCaption(
    text,
    { fontSize: type.fontSize * scale, lineHeight: type.lineHeight * scale },
    [withoutPadding(first), ...others.map(withoutPadding)],
  );
  const { top, bottom, left, right } = place;
  const name = testID.replace(/-line$/, '');
  return (
    <View
      collapsable={false}
      testID={testID}
      accessibilityLiveRegion={isAnnounced ? 'polite' : 'none'}
      style={[styles.line, { top, bottom, left, right }]}
    >
      <View
        testID={`${name}-bubble`}
        style={{
          paddingHorizontal,
          paddingVertical,
          borderRadius: radius['avatar.platform'],
          backgroundColor: colors['caption.overlay'],
        }}
      >
        <Text
          testID={`${name}-text`}
          role="callout"
          color={colors['caption.ink']}
          align="center"
          style={[
            scaledType(
              { fontSize: type.fontSize * textScale, lineHeight: type.lineHeight * textScale },
              fontScale,
              dynamicType.uiMaxScale,
            ),
            { maxWidth: width },
          ]}
        >
          {text}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { position: 'absolute', alignItems: 'center', pointerEvents: 'none' },
});
