import { View } from 'react-native';
import { Icon, Text } from '@/ui/primitives';
import { WarningIcon } from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';
import { ActionButton } from './ActionButton';
import type { StateAction } from './EmptyState';
import { RequestNumber } from './RequestNumber';
import { StateBody } from './StateBody';

export interface ErrorStateProps {
  title?: string;
  hint?: string;
  requestId?: string | null;
  onRetry?: () => void;
  retryLabel?: string;
  action?: StateAction;
  fullscreen?: boolean;
}

export function ErrorState({
  title = '出了点问题',
  hint,
  requestId,
  onRetry,
  retryLabel = '重试',
  action,
  fullscreen = false,
}: ErrorStateProps) {
  const { spacing } = useTheme();
  return (
    <StateBody
      fullscreen={fullscreen}
      actions={
        onRetry || action ? (
          <>
            {onRetry ? <ActionButton label={retryLabel} onPress={onRetry} /> : null}
            {action ? (
              <ActionButton
                label={action.label}
                onPress={action.onPress}
                variant={onRetry ? 'quiet' : 'primary'}
              />
            ) : null}
          </>
        ) : null
      }
    >
      {/* The buttons are outside of the alert, because some screen readers cannot reach the parts of a single element. So is the request ID, which would be spelled out. */}
      <View
        accessible
        accessibilityRole="alert"
        accessibilityLiveRegion="assertive"
        style={{ alignItems: 'center', gap: spacing[2] }}
      >
        <Icon icon={WarningIcon} size={32} tone="danger" />
        <Text inLiveRegion role="headline" align="center">
          {title}
        </Text>
        {hint ? (
          <Text inLiveRegion role="caption" tone="secondary" align="center">
            {hint}
          </Text>
        ) : null}
      </View>
      <RequestNumber id={requestId} />
    </StateBody>
  );
}
