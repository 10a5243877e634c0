/** The time limit for preparing a video, before the app retries. */
export const PLAYBACK_PREPARE_STALL_MS = 8000;
