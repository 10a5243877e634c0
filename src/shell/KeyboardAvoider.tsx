import type { ViewProps } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import { androidKeyboardBehavior } from './keyboardAvoidance';

/** Ends where the keyboard begins, wherever it is on the screen. */
export const KeyboardAvoider = (props: ViewProps) => (
  <KeyboardAvoidingView behavior={androidKeyboardBehavior} automaticOffset style={{ flex: 1 }} {...props} />
);
