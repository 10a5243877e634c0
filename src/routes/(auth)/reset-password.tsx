import { ResetPasswordScreen } from '@/features/auth/ResetPasswordScreen';
import { ToastOverlayHost } from '@/shell/toasts/ToastHost';

export default function ResetPasswordRoute() {
  return (
    <>
      <ResetPasswordScreen />
      <ToastOverlayHost />
    </>
  );
}
