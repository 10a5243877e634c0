export { ConversationComposerChrome } from './ConversationComposerChrome';
export { ConversationHeader } from './ConversationHeader';
export { ConversationKeyboardAvoider } from './ConversationKeyboardAvoider';
export { ConversationNotice } from './ConversationNotice';
export { MessageList, type MessageListHandle } from './MessageList';
export { type AnchorRect, useAnchor } from './useAnchor';
export { useThread } from './useThread';
