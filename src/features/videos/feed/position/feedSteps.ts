interface StepConditions {
  /** The index of the video to go to. */
  target: number;
  /** How many videos are loaded. */
  count: number;
  /** Whether there are more videos in that direction than the loaded ones. */
  hasMore: boolean;
  isFetching: boolean;
  /** Whether the last request has failed, or waits for the network. */
  isStuck: boolean;
  /** Whether this step has already requested more videos. */
  hasRequested: boolean;
}

/** Decides how to go from the active video to the next or previous one. */
export function decideStep({
  target,
  count,
  hasMore,
  isFetching,
  isStuck,
  hasRequested,
}: StepConditions): 'move' | 'wait' | 'load' | 'stuck' | 'end' {
  if (target >= 0 && target < count) return 'move';
  if (isFetching) return 'wait';
  if (hasRequested && isStuck) return 'stuck';
  return hasMore ? 'load' : 'end';
}
