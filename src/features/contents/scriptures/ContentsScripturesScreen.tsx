import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ContentsScripturesScreen() {
  return <UnbuiltScreen title="经论" />;
}
