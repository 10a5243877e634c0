import type { PressableProps } from 'react-native';
import type { WayOn } from './longPress';

/** For a finger that rests: its lifting may end in a click on what has come under it. */
export function ignoreLift(): void {
  const ignore = (event: Event) => event.stopPropagation();
  const end = new AbortController();
  const options = { capture: true, once: true, signal: end.signal };
  window.addEventListener('click', ignore, options);
  window.addEventListener('pointerdown', () => end.abort(), options);
}

/** The keys for a menu do what a finger does by resting, and those for a toolbar lead on. */
export const menuKeys = (act: () => void, wayOn?: WayOn) => ({
  'aria-keyshortcuts': wayOn ? 'Shift+F10 Alt+F10' : 'Shift+F10',
  onKeyDown(event: KeyboardEvent) {
    const isMenu = event.key === 'ContextMenu' || (event.key === 'F10' && event.shiftKey);
    const press = isMenu ? act : event.key === 'F10' && event.altKey ? wayOn?.go : undefined;
    if (!press) return;
    event.preventDefault();
    press();
  },
});

/** A finger that is lifted after a long press does nothing more. */
export const longPress = (onLongPress?: () => void, label?: string, wayOn?: WayOn): PressableProps =>
  onLongPress
    ? {
        onLongPress: () => {
          ignoreLift();
          onLongPress();
        },
        ...(label && menuKeys(onLongPress, wayOn)),
      }
    : {};
