import { useUserQuery } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { useChangedElsewhere } from '@/features/me/useChangedElsewhere';
import { FeatureUnavailable } from '@/shell/FeatureUnavailable';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { RequireSession } from '@/shell/session/RequireSession';
import { ServerView } from '@/ui/state';
import { ProfileFields } from './edit/ProfileFields';
import { PublicIdentity } from './edit/PublicIdentity';

export function ProfileEditScreen() {
  const isOn = useFlag('messaging_profile_edit');
  return (
    <Page title="个人资料" testID="MSG_PROFILE_EDIT">
      {isOn ? (
        <RequireSession reason="登录后编辑个人资料">
          <ProfileBody />
        </RequireSession>
      ) : (
        <FeatureUnavailable />
      )}
    </Page>
  );
}

function ProfileBody() {
  const profile = useUserQuery('getOwnMessagingProfile', useChangedElsewhere());
  return (
    <ServerView query={profile} loading="加载个人资料" failed={{ title: '个人资料暂不可用' }}>
      {(data) => (
        <PageScroll keyboardAvoiding>
          <PublicIdentity profile={data} />
          <ProfileFields profile={data} />
        </PageScroll>
      )}
    </ServerView>
  );
}
