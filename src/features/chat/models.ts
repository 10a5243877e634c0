import type { ModelMenu } from '@/core/contract/records/assistant';
import { useUserQuery } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';

const FRESH_MS = 300_000;

/** The models that can answer. One reading of the menu serves every screen. */
export const useModelMenu = () =>
  useUserQuery('listModels', { enabled: useFlag('ai_features'), staleTime: FRESH_MS });

/** The model that answers, or null while none is known: then nothing can be asked. */
export const defaultModelOf = (menu: ModelMenu | undefined): string | null =>
  menu?.accountDefaultModel ?? menu?.freeDefault?.model ?? null;

/** Whether the server offers deep research to this person, and what it costs on average. */
export function useDeepResearchAccess() {
  const isOn = useFlag('ai_features');
  const { data, isLoading } = useRetryUntilLoaded(useModelMenu());
  return {
    available: isOn && data?.deepResearch?.enabled === true,
    isLoading,
    averageCredits: data?.deepResearch?.averageCredits ?? null,
  };
}
