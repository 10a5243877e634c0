import { type Href, router } from 'expo-router';
import { DEFAULT_LANDING } from '@/core/navigation';

/** Back to where the user came from. A screen that a link has opened leads on to `otherwise`. */
export function goBack(otherwise: Href = DEFAULT_LANDING) {
  if (router.canGoBack()) router.back();
  else router.replace(otherwise);
}
