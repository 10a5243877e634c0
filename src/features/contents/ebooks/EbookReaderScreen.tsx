import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function EbookReaderScreen(_props: { slug: string; chapter: number }) {
  return <UnbuiltScreen title="电子书" />;
}
