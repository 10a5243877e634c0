import { useLocalSearchParams } from 'expo-router';

/** A parameter of the current route as text: its first value when it repeats, empty when it is missing. */
export function useRouteParam(name: string): string {
  const value = useLocalSearchParams()[name];
  return (typeof value === 'string' ? value : value?.[0]) ?? '';
}
