import { useMe } from '@/features/me/useMe';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';
import { HomeScroll } from './HomeScroll';
import { MeMenu } from './MeMenu';
import { ProfileHeader } from './ProfileHeader';
import { SignOutRow } from './SignOutRow';
import { VerificationStrip } from './VerificationStrip';

export function SignedInHome() {
  const { data: me } = useRetryUntilLoaded(useMe());
  return (
    <HomeScroll testID="ME_HOME">
      <ProfileHeader me={me} />
      {me && !me.emailVerified ? <VerificationStrip /> : null}
      <MeMenu />
      <SignOutRow />
    </HomeScroll>
  );
}
