import { useNavigation } from 'expo-router';
import { useRef } from 'react';

/**
 * Call the returned function when a request starts. It returns a check for the response, which counts only if no newer
 * request has started and the screen is still focused.
 */
export function useLatestRequest() {
  const navigation = useNavigation();
  const latest = useRef<object | null>(null);
  return () => {
    const request = {};
    latest.current = request;
    return () => latest.current === request && navigation.isFocused();
  };
}
