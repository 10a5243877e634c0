import { Component, type ErrorInfo, type ReactNode } from 'react';
import { clearServerData } from '@/core/cache/clearServerData';
import { services } from '@/core/services';
import { SafeStartupFailure } from './SafeStartupFailure';
import { hideSplash } from './splash';

interface AppErrorBoundaryProps {
  children: ReactNode;
  onError?: (error: unknown, info: ErrorInfo) => void;
}

/** Catches the render errors that no other boundary has caught. A retry starts the app again. */
export class AppErrorBoundary extends Component<AppErrorBoundaryProps, { error: unknown }> {
  override state = { error: null };

  static getDerivedStateFromError(error: unknown) {
    return { error: error ?? new Error('Unknown error') };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    hideSplash();
    this.props.onError?.(error, info);
  }

  /** Deletes cached server data first: a record that cannot be rendered would end the next start as well. */
  private retry = async () => {
    try {
      await clearServerData(services().queryClient);
    } catch {
      // Start again with the existing data.
    }
    this.setState({ error: null });
  };

  override render() {
    if (this.state.error === null) return this.props.children;
    return (
      <SafeStartupFailure
        title="应用暂时无法启动"
        detail="应用遇到了本地错误。请重试；若问题持续，请更新应用。"
        onRetry={this.retry}
      />
    );
  }
}
