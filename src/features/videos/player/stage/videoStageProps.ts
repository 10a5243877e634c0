import type { ReactNode } from 'react';
import type { CaptionCue, CaptionLanguage } from '../captions/captions';
import type { ContentRotation } from '../rotation/gravityRotation';

/** A moment of playback, a pause, or the viewer's leaving. */
export type ProgressKind = 'tick' | 'pause' | 'leave';
/** A button or the back key, or the way the device is held. */
export type FullscreenReason = 'explicit' | 'orientation';

export interface VideoStageProps {
  /** What plays: a public file or the stream of a grant. Null until there is one. */
  uri: string | null;
  /** There will be none: the video can only be watched elsewhere. */
  isElsewhere?: boolean;
  /** Names the content. A new address for the same content goes on where the old one stood. */
  playbackIdentity?: string | number;
  /** Set for a public video: its file is asked for before a player is made for it. */
  publicVideoId?: string;
  title: string;
  posterUri?: string | null;

  /** On the screen and in focus: the one that plays. */
  active: boolean;
  /** Keeps a loaded player ready while another stage is active. */
  preload?: boolean;
  /** Keeps it also while the app is in the background, if playback goes on there. */
  preloadForContinuity?: boolean;
  /** Whether it plays as soon as it is active. */
  autoplay?: boolean;
  startAtSec?: number;
  /** Asked each time playback begins; wins over `startAtSec`. */
  getStartAtSec?: () => number | undefined;
  /** Null is no deadline; when absent the app's sleep timer is asked. */
  nowPlayingSleepEndsAt?: number | null;

  onProgress?: (positionSec: number, durationSec: number, kind: ProgressKind) => void;
  /** Told while it is in front: how many seconds are loaded ahead, and how many are left. */
  onSupply?: (supply: { aheadSec: number; restSec: number }) => void;
  // biome-ignore lint/suspicious/noConfusingVoidType: a caller that only wants to know answers nothing.
  onEnded?: () => 'stop' | 'replay' | 'advanced' | void;
  onError?: (error: unknown, positionSec: number) => void;
  onUserPlay?: () => void;
  /** Whether the video in front waits for its viewer: paused, or never begun. */
  onPausedChange?: (isPaused: boolean) => void;
  onScrubbingChange?: (isScrubbing: boolean) => void;
  onDoubleTap?: () => void;
  onSkipNext?: () => void;
  onSkipPrevious?: () => void;

  cues?: readonly CaptionCue[];
  captionLanguage?: CaptionLanguage | null;
  onCycleCaptions?: () => void;

  /** Distances from the top of the stage. Without them the frame is centred. */
  frameTop?: number;
  /** As high as its width allows when absent. */
  frameHeight?: number;
  captionTop?: number;
  captionControlTop?: number;
  /** How much of its right side belongs to the caller's own controls. */
  captionRight?: number;
  /** How much of the picture's, too. */
  pictureRight?: number;
  /** How much of its lower end belongs to the caller's own text. A long caption rather stands on the picture. */
  captionBottom?: number;
  /** How far down the window the stage begins, when its caller knows better than its own place in the page. */
  windowTop?: number;

  /** True or false leaves fullscreen to the caller; without it the stage manages its own. */
  fullscreenActive?: boolean;
  fullscreenEntering?: boolean;
  fullscreenRotation?: ContentRotation;
  /** The video in front is higher than wide, and fullscreen does not turn it. */
  onUpright?: () => void;
  onFullscreenChange?: (isActive: boolean, reason: FullscreenReason) => void;
  onFullscreenNext?: () => void;
  onFullscreenPrevious?: () => void;
  onFullscreenNextPlaylist?: () => void;
  onFullscreenPreviousPlaylist?: () => void;
  /** Answers whether the caller had something of its own to close. */
  onFullscreenBackRequest?: () => boolean;
  fullscreenPosition?: { index: number; total: number };
  /** Shown while there is no picture. */
  fullscreenFallback?: ReactNode;
  fullscreenOverlay?: ReactNode;
  fullscreenOverlayActive?: boolean;
  /** Come and go with the controls. */
  fullscreenActions?: ReactNode;
}
