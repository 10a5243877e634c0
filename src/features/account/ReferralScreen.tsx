import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ReferralScreen() {
  return <UnbuiltScreen title="邀请" />;
}
