import { EbookReaderScreen } from '@/features/contents/ebooks/EbookReaderScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function EbookReaderRoute() {
  return (
    <EbookReaderScreen
      slug={useRouteParam('slug')}
      chapter={Number(useRouteParam('chapter'))}
      opensAtWords={useRouteParam('words')}
    />
  );
}
