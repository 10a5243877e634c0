import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function PersonaEditorScreen(_props: { slug: string }) {
  return <UnbuiltScreen title="AI 角色" />;
}
