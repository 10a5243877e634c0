import type { MeRecord } from '@/core/contract/records/account';
import { useFlag } from '@/core/services';
import { useChosen, useMe, useUpdatePreferences } from '@/features/me/useMe';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { RequireSession } from '@/shell/session/RequireSession';
import { SettingsGroup, SwitchRow } from '@/ui/settings';
import { ServerView } from '@/ui/state';
import { AccountSecuritySection } from '../security/AccountSecuritySection';
import { LanguageSection } from './LanguageSection';
import { ProfileSection } from './ProfileSection';
import { SleepTimerSection } from './SleepTimerSection';
import { ThemeSection } from './ThemeSection';

export const PreferencesScreen = () => (
  <Page title="偏好设置" testID="ACCOUNT_SETTINGS">
    <RequireSession reason="登录后管理偏好设置">
      <PreferencesBody />
    </RequireSession>
  </Page>
);

function PreferencesBody() {
  const me = useMe();
  return (
    <ServerView query={me} loading="加载偏好设置" failed={{ title: '偏好设置暂不可用' }}>
      {(record) => <PreferencesForm me={record} />}
    </ServerView>
  );
}

function PreferencesForm({ me }: { me: MeRecord }) {
  const hasAi = useFlag('ai_features');
  const { mutate: update } = useUpdatePreferences();
  const chosen = useChosen(me);
  return (
    <PageScroll keyboardAvoiding>
      <ProfileSection me={me} />
      <LanguageSection
        language={chosen.preferredLanguage}
        choose={(preferredLanguage) => update({ preferredLanguage })}
      />
      <ThemeSection />
      <SleepTimerSection />
      <AccountSecuritySection />
      {hasAi ? (
        <SettingsGroup title="能力">
          <SwitchRow
            label="Deep Research"
            hint="显式开启后才可新建研究任务"
            value={chosen.deepResearchEnabled}
            onValueChange={(deepResearchEnabled) => update({ deepResearchEnabled })}
          />
        </SettingsGroup>
      ) : null}
    </PageScroll>
  );
}
