import { Dimensions } from 'react-native';
import { KeyboardEvents } from 'react-native-keyboard-controller';

/**
 * Says where the keyboard begins on the screen once it is there, and null once it has gone. React Native's own events
 * know nothing of a keyboard that a modal window has opened.
 */
export function watchKeyboardTop(onChange: (top: number | null) => void): () => void {
  const subscriptions = [
    KeyboardEvents.addListener('keyboardDidShow', ({ height }) =>
      onChange(Dimensions.get('screen').height - height),
    ),
    KeyboardEvents.addListener('keyboardDidHide', () => onChange(null)),
  ];
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}
