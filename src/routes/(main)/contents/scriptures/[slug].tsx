import { ScriptureReaderScreen } from '@/features/contents/scriptures/ScriptureReaderScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ScriptureReaderRoute() {
  return <ScriptureReaderScreen slug={useRouteParam('slug')} opensAtWords={useRouteParam('words')} />;
}
