import { WikiReaderScreen } from '@/features/contents/wiki/WikiReaderScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function WikiReaderRoute() {
  return <WikiReaderScreen slug={useRouteParam('slug')} opensAtWords={useRouteParam('words')} />;
}
