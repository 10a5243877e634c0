import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ProfileQrScannerScreen(_props: { initialMode?: 'scan' | 'my-code' }) {
  return <UnbuiltScreen title="扫描二维码" />;
}
