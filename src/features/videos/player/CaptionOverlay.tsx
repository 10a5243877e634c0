import { StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

interface CaptionOverlayProps {
  text: string;
  /** Ends in "-line"; the parts of the line are named after what comes before. */
  testID: string;
  /** Where the line stands in the stage. */
  position: Pick<ViewStyle, 'top' | 'bottom' | 'left' | 'right'>;
  horizontalPadding: number;
}

/** What is being said, in a bubble no wider than it needs. */
export function CaptionOverlay({ text, testID, position, horizontalPadding }: CaptionOverlayProps) {
  const { colors, radius, spacing } = useTheme();
  const name = testID.replace(/-line$/, '');
  return (
    <View
      testID={testID}
      accessibilityLiveRegion="polite"
      style={[styles.line, { paddingHorizontal: horizontalPadding }, position]}
    >
      <View
        testID={`${name}-bubble`}
        style={{
          maxWidth: '100%',
          paddingHorizontal: spacing[2],
          paddingVertical: spacing[1],
          borderRadius: radius['avatar.platform'],
          backgroundColor: colors['caption.overlay'],
        }}
      >
        <Text
          testID={`${name}-text`}
          role="callout"
          color={colors['caption.ink']}
          align="center"
          textBreakStrategy="balanced"
          style={BALANCED}
        >
          {text}
        </Text>
      </View>
    </View>
  );
}

/** Lines of equal length, and no last one with a single word. This is how a browser is told. */
const BALANCED = { textWrap: 'balance' } as TextStyle;

const styles = StyleSheet.create({
  line: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
});
