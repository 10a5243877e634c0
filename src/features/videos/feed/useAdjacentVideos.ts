import { useRef, useState } from 'react';
import {
  adjacentVideosAfter,
  adjacentVideosAfterSwipe,
  type BufferState,
  isBufferLow,
} from './adjacentVideos';

/**
 * Decides from the buffer of the active video whether the adjacent ones may load. A video without a public file needs
 * no buffer.
 */
export function useAdjacentVideos(frontId: number | undefined, hasFilm: boolean) {
  const [{ of, neighbours }, setState] = useState({
    of: frontId,
    neighbours: adjacentVideosAfterSwipe('waiting', hasFilm),
  });
  const last = useRef({ of: frontId, bufferedSec: 0, shortFor: 0 });
  if (of !== frontId) setState({ of: frontId, neighbours: adjacentVideosAfterSwipe(neighbours, hasFilm) });
  return {
    mayLoad: neighbours === 'loading',
    onBufferChange(supply: BufferState) {
      const isFirst = last.current.of !== frontId;
      const shortFor =
        !isFirst && isBufferLow(supply, last.current.bufferedSec) ? last.current.shortFor + 1 : 0;
      last.current = { of: frontId, bufferedSec: supply.bufferedSec, shortFor };
      const next = adjacentVideosAfter(neighbours, supply, isFirst ? null : shortFor);
      if (next !== neighbours) setState({ of: frontId, neighbours: next });
    },
  };
}
