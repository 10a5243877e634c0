import { useUserQuery } from '@/core/serverQueries';
import { InsteadOfData } from '@/ui/state';
import { ManagedSettingsForm } from './ManagedSettingsForm';

export function ManagedReplies() {
  const settings = useUserQuery('getManagedDmSettings');
  if (!settings.data) {
    return (
      <InsteadOfData query={settings} loading="加载托管回复设置" failed={{ title: '托管回复设置暂不可用' }} />
    );
  }
  // What is being typed stays until the settings themselves have changed.
  return <ManagedSettingsForm key={JSON.stringify(settings.data)} data={settings.data} />;
}
