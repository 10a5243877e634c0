export { messagingAttachmentArea } from './attachments';
export { conversationArea } from './conversations';
export { messageDraftArea } from './drafts';
export { managedReplyArea } from './managedReplies';
export { peopleArea } from './people';
export { transcriptionArea } from './transcriptions';
