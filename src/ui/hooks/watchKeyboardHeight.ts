import { KeyboardEvents } from 'react-native-keyboard-controller';

/**
 * Reports the keyboard's height once it is open, and null once it is closed. React Native's own events miss a keyboard
 * that was opened in a modal window.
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
