import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function DeletionStatusPublicScreen(_props: { requestId: string }) {
  return <UnbuiltScreen title="注销进度" />;
}
