import { RegisterScreen } from '@/features/auth/RegisterScreen';
import { useRouteParam } from '@/shell/useRouteParam';
import { ToastOverlayHost } from '@/ui/toasts/ToastHost';

export default function RegisterRoute() {
  const named = useRouteParam('referralCode');
  // As the links of the web site call it.
  const ref = useRouteParam('ref');
  return (
    <>
      <RegisterScreen referralCode={named || ref} />
      <ToastOverlayHost />
    </>
  );
}
