import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function MsgPublicProfileScreen(_props: { uniqueId: string }) {
  return <UnbuiltScreen title="个人主页" />;
}
