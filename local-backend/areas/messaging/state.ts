import { remember } from '../../area';
import { addSampleConversations } from './samples';
import { createWorld } from './world';

/** Everybody's conversations. */
export const messaging = remember((state) => {
  const world = createWorld(state);
  addSampleConversations(world, state);
  return world;
});
