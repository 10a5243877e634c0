import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ContentsWikiScreen() {
  return <UnbuiltScreen title="知识库" />;
}
