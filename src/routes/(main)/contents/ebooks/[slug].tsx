import { EbookTocScreen } from '@/features/contents/ebooks/EbookTocScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function EbookTocRoute() {
  const chapter = Number(useRouteParam('chapter'));
  return (
    <EbookTocScreen
      slug={useRouteParam('slug')}
      chapter={chapter || undefined}
      opensAtWords={useRouteParam('words')}
    />
  );
}
