import { View } from 'react-native';
import { Icon, type IconGlyph, type IconTone, Pressable44, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { type Strip, StripPage } from './StripPage';

interface PageErrorProps {
  strip: Strip;
  slot: number;
  icon: IconGlyph;
  tone: IconTone;
  text: string;
  action: { text: string; label: string; onPress: () => void };
  /** Browsers would scroll to a focused button outside of the screen, so it is disabled there. */
  isOffscreen?: boolean;
}

/**
 * An error in place of an image. It is above the area for gestures, so that a press on its button is not a tap on the
 * viewer.
 */
export function PageError({ strip, slot, icon, tone, text, action, isOffscreen }: PageErrorProps) {
  return (
    <StripPage strip={strip} slot={slot}>
      <View pointerEvents="none" style={{ alignItems: 'center', gap: spacing[2], marginBottom: spacing[3] }}>
        <Icon icon={icon} size={32} tone={tone} />
        <Text role="caption" tone="secondary">
          {text}
        </Text>
      </View>
      <Pressable44
        visualSize={24}
        accessibilityLabel={action.label}
        disabled={isOffscreen}
        onPress={action.onPress}
      >
        <Text role="caption" tone="link">
          {action.text}
        </Text>
      </Pressable44>
    </StripPage>
  );
}
