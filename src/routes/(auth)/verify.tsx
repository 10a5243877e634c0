import { VerifyEmailScreen } from '@/features/auth/VerifyEmailScreen';
import { ToastOverlayHost } from '@/ui/toasts/ToastHost';

export default function VerifyEmailRoute() {
  return (
    <>
      <VerifyEmailScreen />
      <ToastOverlayHost />
    </>
  );
}
