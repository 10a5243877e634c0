import { useArchiveItem } from '@/features/videos/archive/archiveItem';
import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ArchiveArticleScreen({ videoId }: { videoId: string }) {
  const { data: item } = useArchiveItem(videoId);
  return <UnbuiltScreen title={item?.title ?? '脚本'} />;
}
