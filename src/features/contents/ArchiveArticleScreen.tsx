import { UnbuiltScreen } from '@/shell/UnbuiltScreen';
import { useArchiveItem } from './archiveItem';

export function ArchiveArticleScreen({ videoId }: { videoId: string }) {
  const { data: item } = useArchiveItem(Number(videoId));
  return <UnbuiltScreen title={item?.title ?? '脚本'} />;
}
