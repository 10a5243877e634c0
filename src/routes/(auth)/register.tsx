import { RegisterScreen } from '@/features/auth/RegisterScreen';
import { PageToasts } from '@/shell/PageToasts';
import { useRouteParam } from '@/shell/useRouteParam';

export default function RegisterRoute() {
  const named = useRouteParam('referralCode');
  // Links on the website contain the referral code under this name.
  const ref = useRouteParam('ref');
  return (
    <>
      <RegisterScreen referralCode={named || ref} />
      <PageToasts />
    </>
  );
}
