// The contract between the app and its server: limits, policies, codes and the checks for them. Import single files
// instead of this one, so that the others are not loaded. Some parts are used by no code and only document the
// contract: this file, most of errors.ts, and the texts in chatCommands.ts.

export * from './account';
export * from './ai';
export * from './attachmentUpload';
export * from './chatCommandNames';
export * from './chatCommands';
export * from './client';
export * from './community';
export * from './content';
export * from './developerAccess';
export * from './errors';
export * from './identity';
export * from './inboxLinks';
export * from './languages';
export * from './links';
export {
  type EngagementSurface,
  isEngagementSurface,
  isPageRef,
  type PageRef,
  pageRefKey,
  parsePageRefKey,
} from './pageRef';
export * from './personas';
export * from './playlists';
export * from './productVersion';
export * from './push';
export * from './signIn';
export * from './videoLinks';
