import { AppErrorBoundary } from './AppErrorBoundary';
import { ConfiguredRoot } from './ConfiguredRoot';
import { holdSplash } from './splash';

holdSplash();

export function RootLayout() {
  return (
    <AppErrorBoundary>
      <ConfiguredRoot />
    </AppErrorBoundary>
  );
}
