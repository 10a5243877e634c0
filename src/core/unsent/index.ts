export {
  createUnsentStore,
  type Unsent,
  type UnsentOutcome,
  type UnsentStore,
  unsentOf,
} from './createUnsentStore';
export { startSendingAgain } from './startSendingAgain';
