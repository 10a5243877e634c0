import { EbookTocScreen } from '@/features/contents/ebooks/EbookTocScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function EbookTocRoute() {
  return <EbookTocScreen slug={useRouteParam('slug')} />;
}
