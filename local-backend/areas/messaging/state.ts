import { remember } from '../../area';
import { addSampleConversations } from './samples';
import { createWorld } from './world';

/** The conversations of all users. */
export const messaging = remember((state) => {
  const world = createWorld(state);
  addSampleConversations(world, state);
  return world;
});
