import { RegisterScreen } from '@/features/auth/RegisterScreen';
import { ToastOverlayHost } from '@/shell/toasts/ToastHost';
import { useRouteParam } from '@/shell/useRouteParam';

export default function RegisterRoute() {
  return (
    <>
      <RegisterScreen referralCode={useRouteParam('referralCode')} />
      <ToastOverlayHost />
    </>
  );
}
