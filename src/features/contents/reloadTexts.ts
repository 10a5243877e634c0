import { onlineManager } from '@tanstack/react-query';
import { STALE_TEXTS } from '@/ui/state/serverQuery';
import { showToast } from '@/ui/toastStore';

interface TextQuery {
  refetch: () => Promise<{ isError: boolean }>;
}

/** Refetches the texts of a page, which stay visible meanwhile. Failures are reported, unless `how` is "quietly". */
export async function reloadTexts(queries: readonly TextQuery[], how?: 'quietly'): Promise<void> {
  const isAsked = how !== 'quietly';
  if (isAsked && !onlineManager.isOnline()) showToast('网络仍不可用');
  const results = await Promise.all(queries.map((query) => query.refetch()));
  if (isAsked && results.some(({ isError }) => isError)) showToast(STALE_TEXTS.failed);
}
