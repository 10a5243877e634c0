export {
  isPeerProfileCompletionRequired,
  requireProfileCompletion,
  useProfileCompletion,
} from './profileCompletion';
