// The server handles the operations of every area that is exported here.

export { accountArea } from './account';
export { apiKeyArea } from './apiKeys';
export { assistantAttachmentArea } from './assistant/attachments';
export { assistantConversationArea } from './assistant/conversations';
export { noteQuestionArea } from './assistant/noteQuestions';
export { pageChatArea } from './assistant/pageChat';
export { personaArea } from './assistant/personas';
export { researchArea } from './assistant/research';
export { sharedPageArea } from './assistant/sharedPages';
export { authArea } from './auth';
export { bookArea } from './books';
export { captureArea } from './captures';
export { configurationArea } from './configuration';
export { deletionArea } from './deletion';
export { commentArea, visitArea } from './engagement';
export { identityArea } from './identities';
export { inboxArea } from './inbox';
export {
  conversationArea,
  managedReplyArea,
  messageDraftArea,
  messagingAttachmentArea,
  peopleArea,
  transcriptionArea,
} from './messaging';
export { noteExportArea } from './notes/exportArea';
export { noteArea } from './notes/noteArea';
export { oddArea } from './odd';
export { pushArea } from './push';
export { scriptureArea } from './scriptures';
export { transcriptArea } from './transcripts';
export { videoArea } from './videos';
export { walletArea } from './wallet';
export { webLoginArea } from './webLogins';
export { webSiteArea } from './webSite';
export { wikiArea } from './wiki';
export { yearsArea } from './years';
export { zenArea } from './zen';
