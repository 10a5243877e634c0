import { Component, type ReactNode } from 'react';
import { AlertPanel } from '@/ui/form/AlertPanel';
import { Text } from '@/ui/primitives';

type Provider = 'Apple' | 'Google';

export function ProviderFailure({ provider }: { provider: Provider }) {
  return (
    <AlertPanel testID={`AUTH_LOGIN_SHEET.${provider.toLowerCase()}.failed-safe`}>
      <Text inLiveRegion role="callout">
        {provider} 登录暂时不可用
      </Text>
      <Text inLiveRegion role="caption" tone="secondary">
        仍可使用下方邮箱和密码登录。
      </Text>
    </AlertPanel>
  );
}

interface ProviderControlBoundaryProps {
  provider: Provider;
  children: ReactNode;
}

/** When a provider's button throws, the rest of the login screen keeps working. */
export class ProviderControlBoundary extends Component<ProviderControlBoundaryProps, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override render() {
    return this.state.failed ? <ProviderFailure provider={this.props.provider} /> : this.props.children;
  }
}
