import { Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import type { AuthProviderUiError } from './providerUiError';

interface ProviderErrorPanelProps {
  error: AuthProviderUiError | null;
  /** How to link the provider to the account that is already there. */
  linkInstruction: string;
}

export function ProviderErrorPanel({ error, linkInstruction }: ProviderErrorPanelProps) {
  const { spacing } = useTheme();
  if (!error || error.kind === 'cancelled') return null;
  return (
    <Surface
      accessibilityRole="alert"
      level="surface3.attention"
      radius="card"
      style={{ padding: spacing[3], gap: spacing[1] }}
    >
      {error.kind === 'link-required' ? (
        <>
          <Text role="callout">这个邮箱已有账号</Text>
          <Text role="caption" tone="secondary">
            {linkInstruction}
          </Text>
        </>
      ) : (
        <Text role="caption" tone="danger">
          {error.message}
        </Text>
      )}
      {error.requestId ? (
        <Text role="micro" tone="tertiary">
          请求号 {error.requestId}
        </Text>
      ) : null}
    </Surface>
  );
}

/** Stands under each provider's button, above the form. */
export const OrUseEmail = () => (
  <Text role="micro" tone="tertiary" align="center">
    或使用邮箱和密码
  </Text>
);
