import { RegisterScreen } from '@/features/auth/RegisterScreen';
import { useRouteParam } from '@/shell/useRouteParam';
import { ToastOverlayHost } from '@/ui/toasts/ToastHost';

export default function RegisterRoute() {
  return (
    <>
      <RegisterScreen referralCode={useRouteParam('referralCode')} />
      <ToastOverlayHost />
    </>
  );
}
