import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function PersonaDirectoryScreen() {
  return <UnbuiltScreen title="AI 角色" />;
}
