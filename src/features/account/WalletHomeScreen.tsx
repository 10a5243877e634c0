import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function WalletHomeScreen() {
  return <UnbuiltScreen title="钱包" />;
}
