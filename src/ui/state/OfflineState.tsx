import { onlineManager } from '@tanstack/react-query';
import { Icon, Text } from '@/ui/primitives';
import { WifiOffIcon } from '@/ui/primitives/icons';
import { showToast } from '@/ui/toastStore';
import { ActionButton } from './ActionButton';
import { StateBody } from './StateBody';

interface OfflineStateProps {
  title?: string;
  hint?: string;
  onRetry: () => void;
}

/** Shown instead of content that cannot be loaded without a network. */
export function OfflineState({
  title = '网络不可用',
  hint = '连上网络后会自动恢复',
  onRetry,
}: OfflineStateProps) {
  return (
    <StateBody
      actions={
        <ActionButton
          label="重试"
          onPress={() => {
            // The request continues when the network is back. Until then, a press would seem to do nothing.
            if (!onlineManager.isOnline()) showToast('网络仍不可用');
            onRetry();
          }}
        />
      }
    >
      <Icon icon={WifiOffIcon} size={32} tone="tertiary" />
      <Text role="headline" align="center" accessibilityLiveRegion="polite">
        {title}
      </Text>
      <Text role="caption" tone="secondary" align="center">
        {hint}
      </Text>
    </StateBody>
  );
}
