import { ArchiveArticleScreen } from '@/features/contents/ArchiveArticleScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ArchiveArticleRoute() {
  return <ArchiveArticleScreen videoId={useRouteParam('videoId')} />;
}
