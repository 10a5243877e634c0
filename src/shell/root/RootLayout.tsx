import { AppErrorBoundary } from './AppErrorBoundary';
import { ConfiguredRoot } from './ConfiguredRoot';

export function RootLayout() {
  return (
    <AppErrorBoundary>
      <ConfiguredRoot />
    </AppErrorBoundary>
  );
}
