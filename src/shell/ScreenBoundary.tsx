import { onlineManager } from '@tanstack/react-query';
import { Component, type ReactElement, type ReactNode } from 'react';
import { View } from 'react-native';
import { services } from '@/core/services';
import { ErrorState } from '@/ui/state';
import { goBack } from './goBack';

/** Keeps an error while drawing one screen in that screen: the others go on, and there is a way back to them. */
export class ScreenBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown) {
    services().telemetry.captureException(error);
  }

  /** What nothing else on the screen shows may be what could not be drawn, so it is read anew where that is possible. */
  private retry = () => {
    if (onlineManager.isOnline()) services().queryClient.removeQueries({ type: 'inactive' });
    this.setState({ hasFailed: false });
  };

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <View style={{ flex: 1 }}>
        <ErrorState
          fullscreen
          title="这个页面出了点问题"
          hint="其他页面不受影响。"
          onRetry={this.retry}
          action={{ label: '返回', onPress: () => goBack() }}
        />
      </View>
    );
  }
}

interface ScreenLayoutProps {
  route: { name: string };
  children: ReactElement;
}

/** For a navigator's `screenLayout`. A group like "(tabs)" is the frame of further screens and none itself. */
export const screenLayout = ({ route, children }: ScreenLayoutProps) =>
  /^\([^/]+\)$/.test(route.name) ? children : <ScreenBoundary>{children}</ScreenBoundary>;
