import type { Handlers } from '../operation';
import { accountHandlers } from './account';
import { authHandlers } from './auth';
import { bookHandlers } from './books';
import { configurationHandlers } from './configuration';
import { deletionHandlers } from './deletion';
import { identityHandlers } from './identities';
import { transcriptHandlers } from './transcripts';
import { videoHandlers } from './videos';
import { zenHandlers } from './zen';

/** Every operation that is built. A new area adds its record here, and its part of the state in state.ts. */
export const handlers: Handlers = {
  ...accountHandlers,
  ...authHandlers,
  ...bookHandlers,
  ...configurationHandlers,
  ...deletionHandlers,
  ...identityHandlers,
  ...transcriptHandlers,
  ...videoHandlers,
  ...zenHandlers,
};
