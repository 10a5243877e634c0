import { NavigationContext } from 'expo-router/react-navigation';
import { Children, type ReactNode, use, useEffect, useEffectEvent } from 'react';
import { AccessibilityInfo } from 'react-native';

/** An iPhone has no live regions. The announcement waits until the current one has ended. */
export const announceLive = (words: string): void =>
  AccessibilityInfo.announceForAccessibilityWithOptions(words, { queue: true });

/** Announces the text of a live region when it appears or changes, unless another page covers it. */
export function Announcement({ children }: { children: ReactNode }) {
  const words = Children.toArray(children)
    .filter((part) => typeof part !== 'object')
    .join('');
  const page = use(NavigationContext);
  const say = useEffectEvent(() => {
    if (words && page?.isFocused() !== false) announceLive(words);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: announce again when the words change
  useEffect(say, [words]);
  return null;
}
