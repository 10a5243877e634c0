import type { ReactNode } from 'react';
import type { PushNotificationType } from '@/core/contract/push';
import { services, useFlag } from '@/core/services';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { RequireSession } from '@/shell/session/RequireSession';
import { InfoBlock, SettingsGroup, SwitchRow } from '@/ui/settings';
import { ServerView } from '@/ui/state';
import { PermissionCard } from './PermissionCard';
import { type PushPreference, usePushPreferences } from './usePushPreferences';

export const NotificationSettingsScreen = () => (
  <Page title="通知" testID="NOTIFICATION_SETTINGS">
    <RequireSession reason="登录后管理通知">
      <WhereAvailable>
        <NotificationSettings />
      </WhereAvailable>
    </RequireSession>
  </Page>
);

function WhereAvailable({ children }: { children: ReactNode }) {
  const isSwitchedOn = useFlag('push_notifications');
  if (!services().platform.push.supported) {
    return (
      <PageScroll>
        <InfoBlock
          title="此设备暂不支持推送通知"
          lines={[
            'Quillspire 尚未接入本平台的系统推送服务。',
            'App 不会申请系统通知权限，也不会注册这台设备。',
            '私信、平台消息与每日新增内容仍会照常出现在「消息」Tab 与站内通知里。',
          ]}
        />
      </PageScroll>
    );
  }
  if (!isSwitchedOn) {
    return (
      <PageScroll>
        <InfoBlock
          title="推送通知尚未开放"
          lines={['推送通知当前未启用。', 'App 不会申请系统权限，也不会注册设备。']}
        />
      </PageScroll>
    );
  }
  return children;
}

const SWITCHES: Record<PushNotificationType, { preference: PushPreference; label: string; hint: string }> = {
  dm_message: { preference: 'directMessages', label: '私信', hint: '有人给你发私信时' },
  platform_message: { preference: 'platformMessages', label: '平台消息', hint: '公告 · 系统 · 工单回复' },
  daily_content_digest: {
    preference: 'dailyContentUpdates',
    label: '每日新增内容',
    hint: '每天 09:00（Asia/Tokyo）聚合',
  },
};

function NotificationSettings() {
  const { query, pending, change } = usePushPreferences();
  return (
    <ServerView query={query} loading="正在读取通知偏好" failed={{ title: '通知偏好暂不可用' }}>
      {(preferences) => (
        <PageScroll>
          <PermissionCard />
          <SettingsGroup title="推送">
            {Object.values(SWITCHES).map(({ preference, label, hint }) => (
              <SwitchRow
                key={preference}
                label={label}
                hint={hint}
                value={preferences[preference]}
                disabled={pending}
                onValueChange={(value) => change(preference, value)}
              />
            ))}
          </SettingsGroup>
        </PageScroll>
      )}
    </ServerView>
  );
}
