import { useUserQuery } from '@/core/serverQueries';
import { useChangedElsewhere } from '@/features/me/useChangedElsewhere';
import { QueryStatus } from '@/ui/state';
import { ManagedSettingsForm } from './ManagedSettingsForm';

export function ManagedReplies() {
  const settings = useUserQuery('getManagedDmSettings', useChangedElsewhere());
  if (!settings.data) {
    return (
      <QueryStatus query={settings} loading="加载托管回复设置" failed={{ title: '托管回复设置暂不可用' }} />
    );
  }
  return <ManagedSettingsForm data={settings.data} />;
}
