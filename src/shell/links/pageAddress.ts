import { getLinkingURL } from 'expo-linking';

// On phones, the navigator passes each link to `redirectSystemPath`.

export const isStartWithoutLink = () => !getLinkingURL();

let startRoute: string | null = null;

/** Opens this route first, if the app was started without a link. */
export function setStartRoute(route: string): void {
  startRoute = route;
}

export const getStartRoute = () => startRoute;

/**
 * Call this once the app has opened there. Android may create the screens again while the app is running, for example
 * after a change of the display size, and they may then start with another link.
 */
export function clearStartRoute(): void {
  startRoute = null;
}
