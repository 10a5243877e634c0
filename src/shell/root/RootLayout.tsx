import { AppErrorBoundary } from './AppErrorBoundary';
import { ConfiguredRoot } from './ConfiguredRoot';
import { holdSplash } from './splash';
import { beginStart } from './start';

holdSplash();
beginStart();

export function RootLayout() {
  return (
    <AppErrorBoundary>
      <ConfiguredRoot />
    </AppErrorBoundary>
  );
}
