import type { ReactNode } from 'react';
import { KeyboardAvoider } from '../KeyboardAvoider';

/** What stands under the header of a conversation. It ends where the keyboard begins. */
export const ConversationKeyboardAvoider = ({ children }: { children: ReactNode }) => (
  <KeyboardAvoider testID="conversation-keyboard-avoider">{children}</KeyboardAvoider>
);
