import { Pressable44, Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

interface SubmitProps {
  label: string;
  /** What the button starts is under way. */
  pending?: boolean;
  onPress: () => void;
}

export function Submit({ label, pending = false, onPress }: SubmitProps) {
  const { colors, components, spacing } = useTheme();
  return (
    <Pressable44
      accessibilityLabel={label}
      accessibilityState={{ disabled: pending }}
      disabled={pending}
      onPress={onPress}
      hitSlop={{ top: 4, bottom: 4 }}
    >
      <Surface
        radius="button"
        style={{
          minHeight: components.button.heightMd,
          // The button is as wide as the form; large text needs all of it.
          padding: spacing[1],
          justifyContent: 'center',
          backgroundColor: colors['primary.fill'],
        }}
      >
        <Text role="callout" tone="inverse" align="center">
          {pending ? '请稍候…' : label}
        </Text>
      </Surface>
    </Pressable44>
  );
}
