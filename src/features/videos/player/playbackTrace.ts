import type { ContentRotation } from './rotation/gravityRotation';

// Logs for measuring playback on a device. They are only written to the console.

export interface VideoContinuityRecord {
  event: 'mount' | 'unmount' | 'presentation';
  /** Numbers the video surfaces since the start of the app. */
  generation: number;
  fullscreen: boolean;
  rotation: ContentRotation;
  positionMs: number;
  playing: boolean;
}

/** The duration and the result of one step in preparing a video. */
export interface VideoTraceRecord {
  /** The video's YouTube ID or another identifier. */
  pageId: string;
  kind: 'probe' | 'auth' | 'start';
  ms: number;
  /** Whether the result was cached, or a request for it was already running. */
  hit: boolean;
  ok?: boolean;
  /** The place of the video relative to the active one. */
  role: 'active' | 'next' | 'previous';
}

const CONTINUITY_FIELDS = ['event', 'generation', 'fullscreen', 'rotation', 'positionMs', 'playing'];
const TRACE_FIELDS = ['pageId', 'kind', 'ms', 'hit', 'ok', 'role'];

/** A video surface was mounted, unmounted or changed. Playback should not be interrupted by this. */
export const videoContinuityTrace = (record: VideoContinuityRecord): void =>
  console.log(`[video-continuity] ${JSON.stringify(record, CONTINUITY_FIELDS)}`);

export const videoTrace = (record: VideoTraceRecord): void =>
  console.log(`[video-prefetch] ${JSON.stringify(record, TRACE_FIELDS)}`);
