export { ConversationComposerChrome } from './ConversationComposerChrome';
export {
  ConversationHeader,
  type ConversationHeaderAction,
  type ConversationHeaderProps,
} from './ConversationHeader';
export { ConversationKeyboardAvoider } from './ConversationKeyboardAvoider';
export { type AnchorRect, useAnchor } from './useAnchor';
