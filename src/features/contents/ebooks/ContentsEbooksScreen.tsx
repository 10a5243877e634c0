import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ContentsEbooksScreen() {
  return <UnbuiltScreen title="电子书" />;
}
