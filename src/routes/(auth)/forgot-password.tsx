import { ForgotPasswordScreen } from '@/features/auth/ForgotPasswordScreen';
import { ToastOverlayHost } from '@/shell/toasts/ToastHost';

export default function ForgotPasswordRoute() {
  return (
    <>
      <ForgotPasswordScreen />
      <ToastOverlayHost />
    </>
  );
}
