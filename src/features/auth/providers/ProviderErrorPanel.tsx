import { AlertPanel } from '@/ui/form/AlertPanel';
import { Text } from '@/ui/primitives';
import type { AuthProviderUiError } from './providerUiError';

interface ProviderErrorPanelProps {
  error: AuthProviderUiError | null;
  /** How to link the provider to the existing account. */
  linkInstruction: string;
}

export function ProviderErrorPanel({ error, linkInstruction }: ProviderErrorPanelProps) {
  if (!error || error.kind === 'cancelled') return null;
  return (
    <AlertPanel requestId={error.requestId}>
      {error.kind === 'link-required' ? (
        <>
          <Text inLiveRegion role="callout">
            这个邮箱已有账号
          </Text>
          <Text inLiveRegion role="caption" tone="secondary">
            {linkInstruction}
          </Text>
        </>
      ) : (
        <Text inLiveRegion role="caption" tone="danger">
          {error.message}
        </Text>
      )}
    </AlertPanel>
  );
}

/** Shown below each provider's button, above the form. */
export const OrUseEmail = () => (
  <Text role="micro" tone="tertiary" align="center">
    或使用邮箱和密码
  </Text>
);
