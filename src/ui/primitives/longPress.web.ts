import type { PressableProps } from 'react-native';

type OnLongPress = PressableProps['onLongPress'];

function ignoreNextClick(): void {
  const ignore = (event: Event) => event.stopPropagation();
  const end = new AbortController();
  const options = { capture: true, once: true, signal: end.signal };
  window.addEventListener('click', ignore, options);
  window.addEventListener('pointerdown', () => end.abort(), options);
}

/** The finger that is lifted may end in a click on what the long press has put under it. */
export const asWholePress = (onLongPress: OnLongPress): OnLongPress =>
  onLongPress &&
  ((event) => {
    ignoreNextClick();
    onLongPress(event);
  });
