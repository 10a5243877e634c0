import { getLinkingURL } from 'expo-linking';

// A phone hands its links to the navigator, which asks `redirectSystemPath` about each.

export const isStartWithoutLink = () => !getLinkingURL();

let startRoute: string | null = null;

/** Lets an app that no link has started open there, and not where it does by itself. */
export function startAt(route: string): void {
  startRoute = route;
}

export const chosenStart = () => startRoute;

/**
 * Once it has opened there. Android puts the screens together anew while the app lives on, as after a change of the letters'
 * size, and a link may lead them elsewhere.
 */
export function forgetStart(): void {
  startRoute = null;
}
