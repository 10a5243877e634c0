import { router } from 'expo-router';

/** Whether the screens that lie over the app are gone; false also when there were none. */
function dismissAll(): boolean {
  try {
    if (!router.canDismiss()) return false;
    router.dismissAll();
    return true;
  } catch {
    return false;
  }
}

/** Back to the login sheet from the screens around it, without leaving them underneath. */
export function goToLogin(): void {
  if (dismissAll()) router.push('/(auth)/login');
  else router.replace('/(auth)/login');
}
