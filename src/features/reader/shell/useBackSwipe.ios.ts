import { useNavigation } from 'expo-router';
import { useEffect } from 'react';

/** Enables the back swipe that closes the screen. While it is disabled, the same swipe turns back a page. */
export function useBackSwipe(enabled: boolean): void {
  const navigation = useNavigation();
  useEffect(() => {
    navigation.setOptions({ gestureEnabled: enabled });
  }, [navigation, enabled]);
  useEffect(() => () => navigation.setOptions({ gestureEnabled: true }), [navigation]);
}
