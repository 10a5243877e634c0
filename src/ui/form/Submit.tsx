import { ButtonFace, Pressable44 } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

interface SubmitProps {
  label: string;
  /** What the button starts is under way. */
  pending?: boolean;
  onPress: () => void;
}

/** The button of a form, and as wide. */
export const Submit = ({ label, pending = false, onPress }: SubmitProps) => (
  <Pressable44
    accessibilityLabel={label}
    aria-busy={pending}
    disabled={pending}
    onPress={onPress}
    hitSlop={{ top: 4, bottom: 4 }}
  >
    <ButtonFace
      label={pending ? '请稍候…' : label}
      fill="primary.fill"
      tone="inverse"
      // Large text needs the whole width.
      style={{ paddingHorizontal: spacing[1] }}
    />
  </Pressable44>
);
