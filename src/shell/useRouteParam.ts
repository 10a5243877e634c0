import { useLocalSearchParams } from 'expo-router';

/** A parameter of the current route: the first value if there are several, and an empty text if it is missing. */
export function useRouteParam(name: string): string {
  const value = useLocalSearchParams()[name];
  return (typeof value === 'string' ? value : value?.[0]) ?? '';
}
