import { ForgotPasswordScreen } from '@/features/auth/ForgotPasswordScreen';
import { ToastOverlayHost } from '@/ui/toasts/ToastHost';

export default function ForgotPasswordRoute() {
  return (
    <>
      <ForgotPasswordScreen />
      <ToastOverlayHost />
    </>
  );
}
