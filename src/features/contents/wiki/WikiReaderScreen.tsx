import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function WikiReaderScreen(_props: { slug: string }) {
  return <UnbuiltScreen title="知识库" />;
}
