import { type Href, router, useNavigationContainerRef, useRoute } from 'expo-router';
import { useEffect } from 'react';
import { SCREENS } from '@/core/navigation';
import { closeWindows } from '@/ui/sheets/openWindows';
import { afterClose } from './afterClose';
import { findOpenPage, matchesPath, pathOf, queryOf } from './openPages';

type Navigation = ReturnType<typeof useNavigationContainerRef>;
type Stack = ReturnType<Navigation['getRootState']>;

/**
 * The group "(main)" contains the tabs and the pages that cover only them. Pages that cover the whole app are outside
 * of it.
 */
const MAIN = '(main)';
const TABS = '(tabs)';
/**
 * In this tab, a new page replaces the current one. "Back" then leads out of the tab, and not through all the pages
 * that were visited in it.
 */
const SINGLE_PAGE_TAB = 'contents';

let navigation: Navigation | null = null;

/** The functions that let a page close, each with the key of its page. */
const closingPermissions = new Map<() => void, string>();

/** Gives the functions of this file access to the open pages. Call it at the root of the navigation. */
export function useOpenPages(): void {
  const container = useNavigationContainerRef();
  useEffect(() => {
    navigation = container;
    return () => {
      navigation = null;
    };
  }, [container]);
}

/**
 * Calls `allow` before a function of this file closes the page that uses this hook. An open reader keeps its page from
 * closing, and the router asks it only after the next page has opened: the tabs would then be open twice.
 */
export function useAllowClosing(allow: () => void): void {
  const { key } = useRoute();
  useEffect(() => {
    closingPermissions.set(allow, key);
    return () => {
      closingPermissions.delete(allow);
    };
  }, [allow, key]);
}

/**
 * Returns the stack that contains "(main)". It is not the root, because the navigator puts the whole app into a stack
 * of its own.
 */
function outerStack(): Stack | undefined {
  let state = navigation?.isReady() ? navigation.getRootState() : undefined;
  while (state && !state.routeNames.includes(MAIN))
    state = state.routes[state.index]?.state as Stack | undefined;
  return state;
}

/** The navigator names a page in a tab without the tab, so this adds it: "(main)/(tabs)/me/about". */
export function visiblePage(): { name: string; params?: object } | undefined {
  const names: string[] = [];
  let page: Stack['routes'][number] | undefined;
  for (let state = outerStack(); state; state = page?.state as Stack | undefined) {
    page = state.routes[state.index ?? 0];
    if (page) names.push(page.name);
  }
  return page && { name: names.join('/'), params: page.params };
}

export function isActivePage(route: Href): boolean {
  const page = visiblePage();
  return page !== undefined && findOpenPage([page], pathOf(route)) !== undefined;
}

/** Whether one of these pages is open over the tabs. */
export function isAnyOpen(names: readonly string[]): boolean {
  const main = outerStack()?.routes.findLast(({ name }) => name === MAIN);
  return (main?.state as Stack | undefined)?.routes.some(({ name }) => names.includes(name)) ?? false;
}

/** The name of the newest page that is not one of these. If that is the tabs, the name of the selected tab. */
export function pageUnderneath(names: readonly string[]): string | undefined {
  const main = outerStack()?.routes.findLast(({ name }) => name === MAIN)?.state as Stack | undefined;
  const page = main?.routes.findLast(({ name }) => !names.includes(name));
  const tabs = page?.state as Stack | undefined;
  return page?.name === TABS ? tabs?.routes[tabs.index]?.name : page?.name;
}

function closeAbove(stack: Stack, page: Stack['routes'][number]): void {
  const keys = stack.routes.slice(stack.routes.indexOf(page) + 1).map(({ key }) => key);
  if (keys.length === 0) return;
  for (const [allow, key] of closingPermissions) if (keys.includes(key)) allow();
  navigation?.dispatch({ type: 'POP', payload: { count: keys.length }, target: stack.key });
}

function locate(route: Href) {
  const root = outerStack();
  const main = root?.routes.findLast(({ name }) => name === MAIN);
  const inside = main?.state as Stack | undefined;
  const path = pathOf(route);
  const isOutsideMain = root?.routeNames.some((name) => name !== MAIN && matchesPath(name, path)) ?? false;
  const isInside = inside?.routeNames.some((name) => name !== TABS && matchesPath(name, path)) ?? false;
  const isScreen = Object.values(SCREENS).some((screen) => matchesPath(screen.route, path));
  return {
    root,
    main,
    inside,
    path,
    isOutsideMain,
    isTab: !isOutsideMain && !isInside && isScreen,
    isUnknown: !isOutsideMain && !isInside && !isScreen,
  };
}

/** Replaces the current page of the tab with this one, if it belongs there and the tab has been opened before. */
function replacePageInTab(tabs: Stack['routes'][number], path: readonly string[]): void {
  const tab = (tabs.state as Stack | undefined)?.routes.find(({ name }) => name === SINGLE_PAGE_TAB);
  const pages = tab?.state as Stack | undefined;
  const newPage = pages?.routeNames?.find((name) => matchesPath(`${SINGLE_PAGE_TAB}/${name}`, path));
  if (!pages?.key || !newPage || pages.routes[pages.index]?.name === newPage) return;
  navigation?.dispatch({ type: 'REPLACE', payload: { name: newPage }, target: pages.key });
}

/** Whether the route belongs to the tabs while another page covers them. */
export function isInCoveredTabs(route: Href): boolean {
  const { root, main, inside, isTab } = locate(route);
  return isTab && !!inside && (inside.routes.at(-1)?.name !== TABS || root?.routes.at(-1) !== main);
}

/**
 * Goes to a tab or a page. If it is already open, the pages over it are closed, and the tabs never open twice.
 * Otherwise the page opens on top, or replaces the current one with `inPlace`. An unknown address closes no other page.
 */
export function returnTo(route: Href, { inPlace = false } = {}): void {
  closeWindows();
  const { root, main, inside, path, isOutsideMain, isTab, isUnknown } = locate(route);
  if (root && isUnknown && !inPlace) {
    router.push(route);
    return;
  }
  if (!root || isUnknown || (!isOutsideMain && (!main || !inside))) {
    router.replace(route);
    return;
  }

  const stack = isOutsideMain || !inside ? root : inside;
  const open = isTab ? stack.routes.findLast(({ name }) => name === TABS) : findOpenPage(stack.routes, path);
  const isStackActive = isOutsideMain || root.routes.at(-1) === main;
  if (main && !isOutsideMain) closeAbove(root, main);
  // If a link has started the app, the tabs may not be open yet. They then replace the first page, so close the pages
  // above it.
  const end = open ?? (isTab ? stack.routes[0] : undefined);
  if (end) closeAbove(stack, end);

  // The other pages of a tab are opened on top of its first one. Without that, the user could not get there any more.
  const withAnchor = isTab && path.length > 1 && path[0] !== SINGLE_PAGE_TAB;
  if (isTab && open) {
    replacePageInTab(open, path);
    router.navigate(route, { withAnchor });
  } else if (isTab || (isStackActive && inPlace && !open)) router.replace(route, { withAnchor });
  else if (!open && isStackActive) router.push(route);
  else if (!open) afterClose(() => router.push(route));
  // The same page may have other parameters now.
  else router.setParams(queryOf(route));
}
