import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function MsgSearchScreen() {
  return <UnbuiltScreen title="搜索消息" />;
}
