import { useNavigation } from 'expo-router';
import { useRef } from 'react';

/** Marks a question as the latest. The function that it gives says whether its answer still counts here. */
export function useLatestAnswer() {
  const navigation = useNavigation();
  const latest = useRef<object | null>(null);
  return () => {
    const question = {};
    latest.current = question;
    return () => latest.current === question && navigation.isFocused();
  };
}
