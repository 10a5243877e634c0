interface StepConditions<Missing> {
  /** The index of the video to go to, or the videos to load first. Null when there are no more. */
  target: number | Missing | null;
  isFetching: boolean;
  /** Whether the last request has failed, or waits for the network. */
  isStuck: boolean;
  /** Whether this step has already requested more videos. */
  hasRequested: boolean;
}

/** Decides how to go from the active video to another one. */
export function decideStep<Missing extends string>({
  target,
  isFetching,
  isStuck,
  hasRequested,
}: StepConditions<Missing>): 'move' | 'wait' | 'load' | 'stuck' | 'end' {
  if (typeof target === 'number') return 'move';
  if (isFetching) return 'wait';
  if (hasRequested && isStuck) return 'stuck';
  return target === null ? 'end' : 'load';
}
