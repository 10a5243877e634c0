import { router } from 'expo-router';

/** Closes all screens above the first one. Returns false when there were none. */
function dismissAll(): boolean {
  try {
    if (!router.canDismiss()) return false;
    router.dismissAll();
    return true;
  } catch {
    return false;
  }
}

/** Returns to the login screen, and closes the screens that were opened from it. */
export function goToLogin(): void {
  if (dismissAll()) router.push('/(auth)/login');
  else router.replace('/(auth)/login');
}
