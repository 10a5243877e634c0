import type { ReactNode } from 'react';
import { KeyboardAvoider } from '../KeyboardAvoider';

/** The part of a conversation below its header. It ends where the keyboard begins. */
export const ConversationKeyboardAvoider = ({ children }: { children: ReactNode }) => (
  <KeyboardAvoider testID="conversation-keyboard-avoider">{children}</KeyboardAvoider>
);
