export { createDrafts, type Draft } from './createDrafts';
export {
  createUnsentStore,
  type Unsent,
  type UnsentOutcome,
  type UnsentStore,
  unsentOf,
} from './createUnsentStore';
export { isRefusal } from './isRefusal';
export { startSendingAgain } from './startSendingAgain';
