import { onlineManager } from '@tanstack/react-query';
import { showToast } from '@/ui/toastStore';

interface TextQuery {
  refetch: () => Promise<{ isError: boolean }>;
}

/** Reads what a page shows again, for somebody who has asked for it. What is shown stays until the answer is there. */
export async function reloadTexts(...queries: TextQuery[]): Promise<void> {
  if (!onlineManager.isOnline()) showToast('还没有连上网络');
  const results = await Promise.all(queries.map((query) => query.refetch()));
  if (results.some(({ isError }) => isError)) showToast('没能更新，显示上次的内容');
}
