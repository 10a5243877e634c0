import { LegalDocumentScreen } from '@/features/account/about/LegalDocumentScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function LegalDocumentRoute() {
  return <LegalDocumentScreen documentKey={useRouteParam('documentKey')} />;
}
