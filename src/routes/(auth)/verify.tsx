import { VerifyEmailScreen } from '@/features/auth/VerifyEmailScreen';
import { ToastOverlayHost } from '@/shell/toasts/ToastHost';

export default function VerifyEmailRoute() {
  return (
    <>
      <VerifyEmailScreen />
      <ToastOverlayHost />
    </>
  );
}
