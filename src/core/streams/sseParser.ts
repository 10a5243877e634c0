export interface SseFrame {
  /** The last id that the stream has given, in this event or an earlier one. */
  id: string | null;
  event: string | null;
  data: string;
  retryMs: number | null;
}

export interface SseParser {
  /** The events that this chunk completes. */
  feed(chunk: Uint8Array | string): SseFrame[];
  /** Ends the input: what it still holds counts as complete. */
  flush(): SseFrame[];
  /** The comment lines so far: servers send them to keep the connection open. */
  readonly heartbeats: number;
}

const LINE_FEED = 10;
const SPACE = 32;

// Every line of a stream is tested for these; letter by letter takes half the time of `startsWith`.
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

/** What follows the colon of a field, less one leading space. */
const valueAt = (text: string, at: number, end: number) =>
  text.slice(text.charCodeAt(at) === SPACE ? at + 1 : at, end);

/** Reads the body of a "text/event-stream" answer, cut into chunks anywhere. */
export function createSseParser(): SseParser {
  const decoder = new TextDecoder();
  const pending: { [Key in keyof SseFrame]: SseFrame[Key] | null } = {
    id: null,
    event: null,
    data: null,
    retryMs: null,
  };
  /** The last line, as far as it has come. */
  let unfinished = '';
  /** A line feed that comes next belongs to the carriage return before it. */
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

  function takeRareLine(line: string): void {
    const retry = /^retry: ?(\d+)$/.exec(line);
    if (retry) pending.retryMs = Number(retry[1]);
    else if (line.startsWith(':')) heartbeats += 1;
    else if (line === 'data') addData('');
    else if (line === 'event') pending.event = '';
    else if (line === 'id') pending.id = '';
  }

  /** Takes in every whole line of the text and holds back the rest. */
  function readLines(text: string, from: number, frames: SseFrame[]): void {
    let start = from;
    for (let end = text.indexOf('\n', start); end !== -1; end = text.indexOf('\n', start)) {
      if (start === end) endEvent(frames);
      else if (isData(text, start)) {
        const data = valueAt(text, start + 5, end);
        // Nearly every event has one such line as its last: it is handed over without a stop in between.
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
      } else takeRareLine(text.slice(start, end));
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
      // Only what is new is searched: a long line that comes in many chunks is looked through once.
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
