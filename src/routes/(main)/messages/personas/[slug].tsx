import { PersonaEditorScreen } from '@/features/chat/PersonaEditorScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function PersonaEditorRoute() {
  return <PersonaEditorScreen slug={useRouteParam('slug')} />;
}
