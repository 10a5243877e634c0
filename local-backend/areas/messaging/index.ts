export { messagingAttachmentArea } from './attachments';
export { conversationArea } from './conversations';
export { peopleArea } from './people';
export { transcriptionArea } from './transcriptions';
