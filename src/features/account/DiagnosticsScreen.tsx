import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function DiagnosticsScreen() {
  return <UnbuiltScreen title="诊断" />;
}
