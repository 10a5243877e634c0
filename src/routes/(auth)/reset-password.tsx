import { ResetPasswordScreen } from '@/features/auth/ResetPasswordScreen';
import { ToastOverlayHost } from '@/ui/toasts/ToastHost';

export default function ResetPasswordRoute() {
  return (
    <>
      <ResetPasswordScreen />
      <ToastOverlayHost />
    </>
  );
}
