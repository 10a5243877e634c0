import { getLinkingURL } from 'expo-linking';

// A phone hands its links to the navigator, which asks `redirectSystemPath` about each.

export const isStartWithoutLink = () => !getLinkingURL();
