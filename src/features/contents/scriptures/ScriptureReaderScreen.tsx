import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ScriptureReaderScreen(_props: { slug: string }) {
  return <UnbuiltScreen title="经论" />;
}
