import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function EbookTocScreen(_props: { slug: string }) {
  return <UnbuiltScreen title="电子书" />;
}
