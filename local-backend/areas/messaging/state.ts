/*
 * Creates the messaging store of a server state and adds the sample conversations before anything
 * else can use it.
 */
import { defineState } from '../../area';
import { createMessagingStore } from './messagingStore';
import { addSampleConversations } from './samples';

/** The conversations of all users. */
export const messaging = defineState((state) => {
  const store = createMessagingStore(state);
  addSampleConversations(store, state);
  return store;
});
