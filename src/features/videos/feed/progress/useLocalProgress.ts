import { useEffect } from 'react';
import type { VideoProgressSyncPort } from './videoProgressSync';
import { makeProgress, type ProgressReason, resumePosition, shouldReport } from './watchProgress';
import { watchProgressStore } from './watchProgressStore';

/**
 * Stores how far videos were watched, and returns where they resume. The screen does not render again during playback.
 */
export function useLocalProgress(port: VideoProgressSyncPort) {
  useEffect(() => {
    watchProgressStore.load();
  }, []);

  const resumeFor = (videoId: number): number => resumePosition(watchProgressStore.get(videoId));

  function report(videoId: number, positionSec: number, durationSec: number, reason: ProgressReason): void {
    const current = watchProgressStore.get(videoId);
    // A stream that fails reports no duration. Its position is stored all the same.
    const next = makeProgress(videoId, positionSec, durationSec || current?.durationSec || 0);
    watchProgressStore.setLatest({ ...next, positionSec: next.completed ? 0 : positionSec });
    if (!shouldReport(current, next, reason)) return;
    watchProgressStore.save(next);
    if (!port.enabled) return;
    const saveResponse = (record: typeof next | null) => record && watchProgressStore.save(record);
    port.push(next).then(saveResponse, () => {});
  }

  return { resumeFor, getResumeAtSec: watchProgressStore.resumeAtSec, report };
}
