import { onlineManager } from '@tanstack/react-query';
import { Component, type ReactElement, type ReactNode } from 'react';
import { View } from 'react-native';
import { services } from '@/core/services';
import { ErrorState } from '@/ui/state';
import { goBack } from './goBack';
import { HiddenPageMarker } from './HiddenPageMarker';
import { PageBelowSheetMarker } from './PageBelowSheetMarker';
import { PageGuard } from './PageGuard';
import { SHEETS } from './SheetPage';

/**
 * Catches errors that one screen throws while rendering. Other screens continue to work, and the user can go back to
 * them.
 */
export class ScreenBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown) {
    services().telemetry.captureException(error);
  }

  /**
   * The error may come from a cached record. So all data that no other mounted screen uses is deleted and loaded again,
   * except while offline.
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

/** Whether a page is hidden completely, by another tab or page. A sheet leaves a part of it visible. */
export function isHidden({ type, index, routes }: NavigatorState, key: string): boolean {
  const ownIndex = routes.findIndex((route) => route.key === key);
  if (type === 'tab') return ownIndex !== index;
  const above = routes[ownIndex + 1];
  return above !== undefined && !SHEETS.includes(above.name);
}

const isUnderSheet = ({ routes }: NavigatorState, key: string): boolean =>
  SHEETS.includes(routes[routes.findIndex((route) => route.key === key) + 1]?.name ?? '');

/** For a navigator's `screenLayout`. A group like "(tabs)" contains screens, and is none itself. */
export const screenLayout = ({ route, navigation, children }: ScreenLayoutProps) => (
  <>
    {/^\([^/]+\)$/.test(route.name) ? (
      children
    ) : (
      <>
        <View role="main" style={{ flex: 1 }}>
          <ScreenBoundary>{children}</ScreenBoundary>
        </View>
        <PageGuard />
      </>
    )}
    {isHidden(navigation.getState(), route.key) && <HiddenPageMarker />}
    {isUnderSheet(navigation.getState(), route.key) && <PageBelowSheetMarker />}
  </>
);
