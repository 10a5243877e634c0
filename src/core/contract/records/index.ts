// The data of all server operations, in one file for each part of the product.

export { accountOperations } from './account';
export { apiKeyOperations } from './apiKeys';
export { assistantOperations } from './assistant';
export { authOperations } from './auth';
export { configurationOperations } from './configuration';
export { documentOperations } from './documents';
export { ebookOperations } from './ebooks';
export { engagementOperations } from './engagement';
export { inboxOperations } from './inbox';
export { messagingOperations } from './messaging';
export { noteQuestionOperations } from './noteQuestions';
export { noteOperations } from './notes';
export { pageChatOperations } from './pageChat';
export { personaOperations } from './personas';
export { profileOperations } from './profile';
export { pushOperations } from './push';
export { researchOperations } from './research';
export { scriptureOperations } from './scriptures';
export { securityOperations } from './security';
export { videoOperations } from './videos';
export { walletOperations } from './wallet';
export { wikiOperations } from './wiki';
export { zenOperations } from './zen';
