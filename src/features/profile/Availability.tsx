import type { UniqueIdAvailability } from '@/core/contract/records/auth';
import { Failure } from '@/ui/form';
import { Text } from '@/ui/primitives';

interface AvailabilityProps extends UniqueIdAvailability {
  /** The ID that was checked. */
  text: string;
}

export function Availability({ available, normalizedUniqueId, reason, text }: AvailabilityProps) {
  if (!available) {
    return (
      <Failure>{`不可使用：${reason === 'cooldown' ? '仍在修改冷却期' : (reason ?? '未知原因')}`}</Failure>
    );
  }
  return (
    <Text role="caption" tone="link" accessibilityLiveRegion="polite">
      {`@${normalizedUniqueId ?? text} 可以使用`}
    </Text>
  );
}
