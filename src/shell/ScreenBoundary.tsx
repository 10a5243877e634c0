import { onlineManager } from '@tanstack/react-query';
import { Component, type ReactElement, type ReactNode } from 'react';
import { View } from 'react-native';
import { services } from '@/core/services';
import { ErrorState } from '@/ui/state';
import { CoveredPage } from './CoveredPage';
import { goBack } from './goBack';
import { PageGuard } from './PageGuard';
import { PageUnderSheet } from './PageUnderSheet';
import { SHEETS } from './SheetPage';

/** Keeps an error while drawing one screen in that screen: the others go on, and there is a way back to them. */
export class ScreenBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown) {
    services().telemetry.captureException(error);
  }

  /**
   * What nothing else on the screen shows may be what could not be drawn, so it is read anew where that is
   * possible.
   */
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
  route: { key: string; name: string };
  navigation: { getState: () => NavigatorState };
  children: ReactElement;
}

interface NavigatorState {
  type: string;
  index: number;
  routes: { key: string; name: string }[];
}

/** Whether nothing of a page is to be seen: another tab or page is in front of it, and no sheet. */
export function isCovered({ type, index, routes }: NavigatorState, key: string): boolean {
  const place = routes.findIndex((route) => route.key === key);
  if (type === 'tab') return place !== index;
  const above = routes[place + 1];
  return above !== undefined && !SHEETS.includes(above.name);
}

const isUnderSheet = ({ routes }: NavigatorState, key: string): boolean =>
  SHEETS.includes(routes[routes.findIndex((route) => route.key === key) + 1]?.name ?? '');

/** For a navigator's `screenLayout`. A group like "(tabs)" is the frame of further screens and none itself. */
export const screenLayout = ({ route, navigation, children }: ScreenLayoutProps) => (
  <>
    {/^\([^/]+\)$/.test(route.name) ? (
      children
    ) : (
      <>
        <ScreenBoundary>{children}</ScreenBoundary>
        <PageGuard />
      </>
    )}
    {isCovered(navigation.getState(), route.key) && <CoveredPage />}
    {isUnderSheet(navigation.getState(), route.key) && <PageUnderSheet />}
  </>
);
