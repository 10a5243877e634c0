import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { TAB_ROOTS, useRouteFocused } from '@/core/navigation';
import { isApiError } from '@/core/operations';
import { resolveProfileMessagingDestination } from '@/features/messaging/profileDestination';
import { returnTo } from '@/shell/returnTo';
import { EmptyState, ErrorState, LoadingState } from '@/ui/state';
import { isReachable, openProfileDestination } from './openProfile';

export const TO_MESSAGES = { label: '返回消息', onPress: () => returnTo(TAB_ROOTS.chat) };

interface Failure {
  title: string;
  canRetry: boolean;
}

/** Looks for somebody, and opens the place where they are written to in place of the page in front. */
export function WayToPerson({ uniqueId }: { uniqueId: string }) {
  const navigation = useNavigation();
  const isFocused = useRouteFocused();
  const [failure, setFailure] = useState<Failure | null>(null);
  const latest = useRef<object | null>(null);

  async function find() {
    const search = {};
    latest.current = search;
    const fail = (title: string, canRetry = false) => {
      if (latest.current === search) setFailure({ title, canRetry });
    };
    setFailure(null);
    try {
      const destination = await resolveProfileMessagingDestination(uniqueId);
      if (isReachable(destination)) {
        if (latest.current === search && navigation.isFocused()) {
          openProfileDestination(destination, { inPlace: true });
        }
      } else fail(destination.kind === 'self' ? '这是你自己的个人主页' : '目前无法向这位用户发私信');
    } catch (error) {
      const isTooOften = isApiError(error) && error.status === 429;
      fail(isTooOften ? '操作过于频繁，请稍后再试' : '无法打开这位用户的私信', true);
    }
  }

  // It looks only while it is in front, and anew whenever somebody comes back to it.
  const findNow = useEffectEvent(find);
  useEffect(() => {
    if (!isFocused) return;
    findNow();
    return () => {
      latest.current = null;
    };
  }, [isFocused]);

  if (!failure) return <LoadingState label="正在打开私信" />;
  if (!failure.canRetry) return <EmptyState title={failure.title} action={TO_MESSAGES} />;
  return <ErrorState title={failure.title} onRetry={find} />;
}
