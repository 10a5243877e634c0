import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ArchiveArticleScreen(_props: { videoId: string }) {
  return <UnbuiltScreen title="脚本" />;
}
