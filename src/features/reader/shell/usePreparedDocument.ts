import { useEffect, useMemo, useState } from 'react';
import type { PreparedReaderDocument } from '../engine/preparation/preparedDocument';
import {
  prepareInSteps,
  prepareReaderDocument,
  type ReaderSource,
} from '../engine/preparation/prepareReaderDocument';
import { runInParts, runSteps, type Work } from '../engine/runInParts';

/** Steps of 100 lines. Texts with more are prepared in parts, so that the reader opens without blocking the app. */
const STEPS_AT_ONCE = 10;

interface Opening {
  source: ReaderSource;
  document: PreparedReaderDocument | null;
  work: Work<PreparedReaderDocument>;
}

function startPreparing(source: ReaderSource): Opening {
  const work = prepareInSteps(source);
  return { source, work, document: runSteps(work, STEPS_AT_ONCE)?.result ?? null };
}

/** The text of the reader; null while a long one is prepared. Later versions of it are prepared at once. */
export function usePreparedDocument(source: ReaderSource): PreparedReaderDocument | null {
  const { canonicalSource, canonicalMarkdown, presentation, projectionBlocks } = source;
  const [opening, setOpening] = useState(() => startPreparing(source));
  useEffect(() => {
    if (opening.document) return;
    return runInParts(opening.work, (document) => setOpening({ ...opening, document }));
  }, [opening]);
  return useMemo(() => {
    const latest = { canonicalSource, canonicalMarkdown, presentation, projectionBlocks };
    const isOpened = (Object.keys(latest) as (keyof ReaderSource)[]).every(
      (name) => latest[name] === opening.source[name],
    );
    return isOpened || !opening.document ? opening.document : prepareReaderDocument(latest);
  }, [opening, canonicalSource, canonicalMarkdown, presentation, projectionBlocks]);
}
