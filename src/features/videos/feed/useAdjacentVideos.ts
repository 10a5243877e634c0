import { useRef, useState } from 'react';
import {
  adjacentVideosAfter,
  adjacentVideosAfterSwipe,
  type BufferState,
  isBufferLow,
} from './adjacentVideos';

/**
 * Decides from the buffer of the active video whether the adjacent ones may load. They do not wait for a video without a
 * public file, because it may start late or not at all.
 */
export function useAdjacentVideos(activeId: number | undefined, hasPublicFile: boolean) {
  const [{ videoId, state }, setState] = useState({
    videoId: activeId,
    state: adjacentVideosAfterSwipe('waiting', hasPublicFile),
  });
  const lastReport = useRef({ videoId: activeId, bufferedSec: 0, lowReports: 0 });
  if (videoId !== activeId)
    setState({ videoId: activeId, state: adjacentVideosAfterSwipe(state, hasPublicFile) });
  return {
    mayLoad: state === 'loading',
    onBufferChange(buffer: BufferState) {
      const isFirst = lastReport.current.videoId !== activeId;
      const lowReports =
        !isFirst && isBufferLow(buffer, lastReport.current.bufferedSec)
          ? lastReport.current.lowReports + 1
          : 0;
      lastReport.current = { videoId: activeId, bufferedSec: buffer.bufferedSec, lowReports };
      const next = adjacentVideosAfter(state, buffer, isFirst ? null : lowReports);
      if (next !== state) setState({ videoId: activeId, state: next });
    },
  };
}
