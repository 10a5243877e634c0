import { ButtonFace, Pressable44 } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

interface SubmitProps {
  label: string;
  /** The action is in progress. */
  pending?: boolean;
  onPress: () => void;
}

/** The main button of a form, in full width. */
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
      // A label in large text needs the whole width.
      style={{ paddingHorizontal: spacing[1] }}
    />
  </Pressable44>
);
