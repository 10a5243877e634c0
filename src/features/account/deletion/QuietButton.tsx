import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';

interface QuietButtonProps {
  label: string;
  busy?: string | false;
  onPress: () => void;
}

export const QuietButton = (props: QuietButtonProps) => (
  <ActionButton {...props} variant="quiet" style={{ marginHorizontal: spacing.pageMargin }} />
);
