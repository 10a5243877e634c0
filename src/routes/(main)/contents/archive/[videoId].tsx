import { ArchiveArticleScreen } from '@/features/contents/archive/ArchiveArticleScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ArchiveArticleRoute() {
  return <ArchiveArticleScreen videoId={useRouteParam('videoId')} opensAtWords={useRouteParam('words')} />;
}
