import { ROOT_BACK_TAB, type TabName } from './tabs';

export interface RootBackContext {
  canGoBack(): boolean;
  goBack(): void;
  currentTab(): TabName | null;
  goToTab(tab: TabName): void;
}

/** One press of the back button; false leaves it to the system, which closes the app. */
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
