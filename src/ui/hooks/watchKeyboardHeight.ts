import { KeyboardEvents } from 'react-native-keyboard-controller';

/**
 * Says how much of the window the keyboard takes once it is there, and null once it has gone. React Native's own events
 * know nothing of a keyboard that a modal window has opened.
 */
export function watchKeyboardHeight(onChange: (height: number | null) => void): () => void {
  const subscriptions = [
    KeyboardEvents.addListener('keyboardDidShow', ({ height }) => onChange(height)),
    KeyboardEvents.addListener('keyboardDidHide', () => onChange(null)),
  ];
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}
