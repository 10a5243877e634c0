import type { ReactNode } from 'react';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import { androidKeyboardBehavior } from '@/shell/keyboardAvoidance';

/** What stands under the header of a conversation. It ends where the keyboard begins. */
export function ConversationKeyboardAvoider({ children }: { children: ReactNode }) {
  return (
    <KeyboardAvoidingView
      behavior={androidKeyboardBehavior}
      automaticOffset
      testID="conversation-keyboard-avoider"
      style={{ flex: 1 }}
    >
      {children}
    </KeyboardAvoidingView>
  );
}
