export interface SseFrame {
  /** The latest ID of the stream, from this event or an earlier one. */
  id: string | null;
  event: string | null;
  data: string;
  retryMs: number | null;
}

export interface SseParser {
  feed(chunk: Uint8Array | string): SseFrame[];
  /** Call it at the end of the stream. Returns the last event if its closing blank line is missing. */
  flush(): SseFrame[];
  /** The number of comment lines so far. Servers send them to keep the connection open. */
  readonly heartbeats: number;
}

const LINE_FEED = 10;
const SPACE = 32;

// These run for every line. Comparing character codes takes half the time of `startsWith`.
const isData = (text: string, at: number) =>
  text.charCodeAt(at) === 100 &&
  text.charCodeAt(at + 1) === 97 &&
  text.charCodeAt(at + 2) === 116 &&
  text.charCodeAt(at + 3) === 97 &&
  text.charCodeAt(at + 4) === 58;
const isEvent = (text: string, at: number) =>
  text.charCodeAt(at) === 101 &&
  text.charCodeAt(at + 1) === 118 &&
  text.charCodeAt(at + 2) === 101 &&
  text.charCodeAt(at + 3) === 110 &&
  text.charCodeAt(at + 4) === 116 &&
  text.charCodeAt(at + 5) === 58;
const isId = (text: string, at: number) =>
  text.charCodeAt(at) === 105 && text.charCodeAt(at + 1) === 100 && text.charCodeAt(at + 2) === 58;

/** The text after the colon of a field, without one leading space. */
const valueAt = (text: string, at: number, end: number) =>
  text.slice(text.charCodeAt(at) === SPACE ? at + 1 : at, end);

/**
 * Parses the body of a "text/event-stream" response. Its chunks may end anywhere, even within a character.
 *
 * The package `eventsource-parser` cannot do this. It drops events without data, such as a bare "reset", after which the
 * app has to refetch. It returns an event's ID only with the event that has set it, and accepts IDs with spaces.
 */
export function createSseParser(): SseParser {
  const decoder = new TextDecoder();
  const pending: { [Key in keyof SseFrame]: SseFrame[Key] | null } = {
    id: null,
    event: null,
    data: null,
    retryMs: null,
  };
  /** The start of a line whose end has not arrived yet. */
  let unfinished = '';
  /** The last chunk ended with "\r". If the next one starts with "\n", both are one line end. */
  let endedInReturn = false;
  let heartbeats = 0;

  function addData(value: string): void {
    pending.data = pending.data === null ? value : `${pending.data}\n${value}`;
  }

  function endEvent(frames: SseFrame[]): void {
    const { id, event, data, retryMs } = pending;
    if (data === null && event === null) return;
    frames.push({ id, event, data: data ?? '', retryMs });
    pending.data = null;
    pending.event = null;
  }

  function readRareLine(line: string): void {
    const retry = /^retry: ?(\d+)$/.exec(line);
    if (retry) pending.retryMs = Number(retry[1]);
    else if (line.startsWith(':')) heartbeats += 1;
    else if (line === 'data') addData('');
    else if (line === 'event') pending.event = '';
    else if (line === 'id') pending.id = '';
  }

  /** Reads all complete lines, and keeps the rest in `unfinished`. */
  function readLines(text: string, from: number, frames: SseFrame[]): void {
    let start = from;
    for (let end = text.indexOf('\n', start); end !== -1; end = text.indexOf('\n', start)) {
      if (start === end) endEvent(frames);
      else if (isData(text, start)) {
        const data = valueAt(text, start + 5, end);
        // Nearly every event ends with its only data line. It is completed here at once, which is faster.
        if (pending.data === null && text.charCodeAt(end + 1) === LINE_FEED) {
          frames.push({ id: pending.id, event: pending.event, data, retryMs: pending.retryMs });
          pending.event = null;
          start = end + 2;
          continue;
        }
        addData(data);
      } else if (isEvent(text, start)) pending.event = valueAt(text, start + 6, end);
      else if (isId(text, start)) {
        const id = valueAt(text, start + 3, end);
        if (!id.includes(' ')) pending.id = id;
      } else readRareLine(text.slice(start, end));
      start = end + 1;
    }
    unfinished = text.slice(start);
  }

  function read(chunk: string): SseFrame[] {
    let text = endedInReturn && chunk.startsWith('\n') ? chunk.slice(1) : chunk;
    if (text.includes('\r')) {
      endedInReturn = text.endsWith('\r');
      text = text.replace(/\r\n?/g, '\n');
    } else if (chunk) endedInReturn = false;

    const frames: SseFrame[] = [];
    let start = 0;
    if (unfinished) {
      // Only the new text is searched. Otherwise a long line in many chunks would be searched again with each of them.
      start = text.indexOf('\n') + 1;
      if (start === 0) {
        unfinished += text;
        return frames;
      }
      readLines(unfinished + text.slice(0, start), 0, frames);
    }
    readLines(text, start, frames);
    return frames;
  }

  return {
    feed: (chunk) => read(typeof chunk === 'string' ? chunk : decoder.decode(chunk, { stream: true })),
    flush() {
      const rest = decoder.decode();
      const frames = unfinished || rest ? read(`${rest}\n`) : [];
      endEvent(frames);
      return frames;
    },
    get heartbeats() {
      return heartbeats;
    },
  };
}
