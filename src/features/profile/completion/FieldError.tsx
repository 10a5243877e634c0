import { Text } from '@/ui/primitives';

/** Why a field was not taken; nothing while there is no reason. */
export const FieldError = ({ children }: { children: string | null }) =>
  children ? (
    <Text role="caption" tone="danger" accessibilityRole="alert" accessibilityLiveRegion="assertive">
      {children}
    </Text>
  ) : null;
