import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '@/core/cache/queryKeys';
import { TAB_ROOTS, useRouteFocused } from '@/core/navigation';
import { isApiError, isServerUnavailable } from '@/core/operations';
import { useCurrentUserId } from '@/core/services';
import { returnTo } from '@/shell/returnTo';
import { EmptyState, LoadingState, ServerView } from '@/ui/state';
import { SERVER_IN_MAINTENANCE } from '@/ui/state/describeError';
import { isReachable, openProfileDestination } from './openProfile';
import { resolveProfileMessagingDestination } from './profileDestination';

export const TO_MESSAGES = { label: '返回消息', onPress: () => returnTo(TAB_ROOTS.chat) };

const OPENING = '正在打开私信';
const NOT_OPENED = '无法打开这位用户的私信';

/** Looks up a user, and replaces the current page with the conversation or the page for a first message. */
export function OpenUserConversation({ uniqueId }: { uniqueId: string }) {
  const isFocused = useRouteFocused();
  const question = queryKeys.user(useCurrentUserId() ?? 'anonymous', 'searchMessagingDirectoryExact', {
    q: uniqueId,
  });
  const query = useQuery({
    queryKey: [...question, 'destination'],
    queryFn: () => resolveProfileMessagingDestination(uniqueId),
    // Looks up only while the page is focused, and again whenever the user returns to it.
    enabled: isFocused,
    staleTime: 0,
    gcTime: 0,
  });

  const { data: destination } = query;
  useEffect(() => {
    if (isFocused && destination && isReachable(destination)) {
      openProfileDestination(destination, { inPlace: true });
    }
  }, [isFocused, destination]);

  return (
    <ServerView
      query={query}
      loading={OPENING}
      offline={{ title: NOT_OPENED }}
      failed={(error) => {
        const isTooOften = isApiError(error) && error.status === 429;
        const title = isTooOften ? '操作过于频繁，请稍后再试' : NOT_OPENED;
        const hint = isServerUnavailable(error) ? SERVER_IN_MAINTENANCE.hint : undefined;
        return { title, hint, requestId: null, canRetry: true };
      }}
    >
      {({ kind }) => {
        if (kind === 'draft' || kind === 'conversation') return <LoadingState label={OPENING} />;
        const title = kind === 'self' ? '这是你自己的个人主页' : '目前无法向这位用户发私信';
        return <EmptyState title={title} action={TO_MESSAGES} />;
      }}
    </ServerView>
  );
}
