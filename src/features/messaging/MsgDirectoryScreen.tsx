import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function MsgDirectoryScreen() {
  return <UnbuiltScreen title="发起私信" />;
}
