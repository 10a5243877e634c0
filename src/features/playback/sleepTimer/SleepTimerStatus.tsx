import { Text } from '@/ui/primitives';
import { useSleepTimer } from './useSleepTimer';

/** The countdown in one line. Renders nothing while no timer is running. */
export function SleepTimerStatus() {
  const { label } = useSleepTimer();
  return label === null ? null : (
    <Text role="micro" tone="secondary" align="center" tabular>
      睡眠定时 {label} 后暂停
    </Text>
  );
}
