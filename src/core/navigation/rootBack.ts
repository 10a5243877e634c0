import { ROOT_BACK_TAB, type TabName } from './tabs';

export interface RootBackContext {
  canGoBack(): boolean;
  goBack(): void;
  currentTab(): TabName | null;
  goToTab(tab: TabName): void;
}

/** Handles the back button. Returns false when the system has to handle it, which closes the app. */
export function rootBackAction(context: RootBackContext): boolean {
  if (context.canGoBack()) {
    context.goBack();
    return true;
  }
  const tab = context.currentTab();
  if (!tab || tab === ROOT_BACK_TAB) return false;
  context.goToTab(ROOT_BACK_TAB);
  return true;
}
