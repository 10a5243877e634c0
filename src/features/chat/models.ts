import type { ModelMenu } from '@/core/contract/records/assistant';
import { useUserQuery } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';

const FRESH_MS = 300_000;

/** The models that the server offers to this user. */
export const useModelMenu = () =>
  useUserQuery('listModels', { enabled: useFlag('ai_features'), staleTime: FRESH_MS });

/** The model that replies, or null while it is unknown: then no question can be sent. */
export const defaultModelOf = (menu: ModelMenu | undefined): string | null =>
  menu?.accountDefaultModel ?? menu?.freeDefault?.model ?? null;

/** Whether the server offers deep research to this user, and its average price. */
export function useDeepResearchAccess() {
  const isOn = useFlag('ai_features');
  const { data, isLoading } = useRetryUntilLoaded(useModelMenu());
  return {
    available: isOn && data?.deepResearch?.enabled === true,
    isLoading,
    averageCredits: data?.deepResearch?.averageCredits ?? null,
  };
}
