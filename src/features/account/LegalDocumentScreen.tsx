import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function LegalDocumentScreen(_props: { documentKey: string }) {
  return <UnbuiltScreen title="法律文件" />;
}
