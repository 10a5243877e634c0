import { useRouteFocused } from '@/core/navigation';
import { CHANGED_ELSEWHERE_MS } from './changedElsewhere';

/** Options for a record that the user may change on another device: refetches it regularly while the screen is active. */
export const useChangedElsewhere = () => ({ refetchInterval: useRouteFocused() && CHANGED_ELSEWHERE_MS });
