export { ConversationComposerChrome, NoComposer } from './ConversationComposerChrome';
export {
  ConversationHeader,
  type ConversationHeaderAction,
  type ConversationHeaderProps,
} from './ConversationHeader';
export { ConversationKeyboardAvoider } from './ConversationKeyboardAvoider';
export { ConversationNotice } from './ConversationNotice';
export { MessageList } from './MessageList';
export type { MessageListHandle } from './messageListProps';
export { type AnchorRect, useAnchor } from './useAnchor';
export { useReservedSubtitle } from './useReservedSubtitle';
export { useThread } from './useThread';
