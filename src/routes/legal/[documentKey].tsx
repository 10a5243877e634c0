import { LegalDocumentScreen } from '@/features/account/LegalDocumentScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function LegalDocumentRoute() {
  return <LegalDocumentScreen documentKey={useRouteParam('documentKey')} />;
}
