import { randomInt } from 'node:crypto';
import type { OperationId } from '@/core/contract/registry';

// Another server may implement the same contract in its own way. This one
// - omits fields that are null, and adds unknown ones;
// - has numbers as IDs, and strings as versions and amounts;
// - sends times in its own time zone, without fractions of a second;
// - ends every list that is not empty with an additional empty page;
// - responds with 201 when something was created, and with an empty 200 instead of 204;
// - compresses its responses (see `server.ts`);
// - sends no keep-alive comments, and no event at the end of a reply.

const UUID = '[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}';
const ID_FIELD = new RegExp(`"(id|\\w+Id)":"(${UUID})"`, 'g');
const ID_IN_URL = new RegExp(`/(${UUID})`, 'g');
const ANY_ID = new RegExp(UUID, 'g');
const VERSION = /"(\w+Version)":(\d+)/g;
const NUMBER = /\b7000\d{5}\b/g;
/** An ID that the app sends back as the number that it received. */
const BARE_NUMBER = /:(7000\d{5})\b(?=[,}])/g;
const AMOUNT = /^(balance|amount)$|(Balance|Bytes|Count|Credits)$/;
const TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/;
const ZONE_MS = 8 * 60 * 60_000;
const OPTIONAL_EVENTS = /^(: still here|data: (\[DONE\]|\{"type":"finish"\}))\n\n/gm;
/** For these operations the contract requires 204. */
const FIXED_204 = /^unlink/;

/** The cursor of the additional empty page. */
const END_CURSOR = 'the-end';

export interface Dialect {
  /** A successful response, with or without data. */
  encodeResponse(operationId: OperationId, data: unknown): Response;
  /** The JSON body of any other response. */
  encodeBody(data: unknown): string;
  /** A response that may be an event stream. */
  encodeStream(stream: Response): Response;
  /** Translates text from a client back to what the areas expect. */
  decode(text: string): string;
  /** Whether the client requests the page after the last one. */
  isPastEnd(cursor: unknown): boolean;
}

export const plainDialect: Dialect = {
  encodeResponse: (_operationId, data) =>
    data === undefined ? new Response(null, { status: 204 }) : Response.json(data),
  encodeBody: (data) => JSON.stringify(data),
  encodeStream: (stream) => stream,
  decode: (text) => text,
  isPastEnd: () => false,
};

const timeInZone = (time: string) =>
  `${new Date(Date.parse(time) + ZONE_MS).toISOString().slice(0, 'yyyy-mm-ddThh:mm:ss'.length)}+08:00`;

/** Used with `JSON.stringify` for every value of a response. */
function encodeValue(name: string, value: unknown): unknown {
  if (typeof value === 'number') return AMOUNT.test(name) ? String(value) : value;
  if (typeof value === 'string') return TIME.test(value) ? timeInZone(value) : value;
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return value;
  const fields = Object.entries(value).filter(([, field]) => field !== null);
  if ('id' in value) fields.push(['revisedBy', { kind: 'service' }]);
  const hasEntries = fields.some(([, field]) => Array.isArray(field) && field.length > 0);
  if ('nextCursor' in value && value.nextCursor === null && hasEntries)
    fields.push(['nextCursor', END_CURSOR]);
  return Object.fromEntries(fields.reverse());
}

export function createOtherDialect(): Dialect {
  const ids: string[] = [];
  const indexes = new Map<string, number>();
  /** IDs that occur in URLs. They stay as they are, because some URLs are signed. */
  const idsInUrls = new Set<string>();
  // A random start, so that IDs from one server are unknown on another.
  const firstNumber = 700_000_000 + 1000 * randomInt(90);
  const numberOf = (id: string): number => {
    const index = indexes.get(id) ?? ids.push(id) - 1;
    indexes.set(id, index);
    return firstNumber + index;
  };
  const replaceIds = (text: string) =>
    text.replace(ID_FIELD, (all, name, id) => (idsInUrls.has(id) ? all : `"${name}":${numberOf(id)}`));
  const encodeBody = (data: unknown) => {
    const text = JSON.stringify(data, encodeValue);
    for (const [, id] of text.matchAll(ID_IN_URL)) if (id && !indexes.has(id)) idsInUrls.add(id);
    return replaceIds(text).replace(VERSION, '"$1":"r$2"');
  };

  return {
    encodeResponse(operationId, data) {
      if (data === undefined) return new Response(null, { status: FIXED_204.test(operationId) ? 204 : 200 });
      const status = operationId.startsWith('create') ? 201 : 200;
      return new Response(encodeBody(data), {
        status,
        headers: { 'Content-Type': 'application/json; charset=utf-8' },
      });
    },
    encodeBody,
    encodeStream(stream) {
      if (!stream.headers.get('content-type')?.startsWith('text/event-stream')) return stream;
      const body = stream.body
        ?.pipeThrough(new TextDecoderStream())
        .pipeThrough(
          new TransformStream<string, string>({
            transform(chunk, controller) {
              const encoded = replaceIds(chunk.replace(OPTIONAL_EVENTS, '')).replace(ANY_ID, (id) =>
                idsInUrls.has(id) ? id : String(numberOf(id)),
              );
              if (encoded) controller.enqueue(encoded);
            },
          }),
        )
        .pipeThrough(new TextEncoderStream());
      return new Response(body, stream);
    },
    decode: (text) =>
      text
        .replace(BARE_NUMBER, ':"$1"')
        .replace(NUMBER, (number) => ids[Number(number) - firstNumber] ?? number)
        .replace(/"(\w+Version)":"r(\d+)"/g, '"$1":$2')
        .replace(/^r(\d+)$/, '$1'),
    isPastEnd: (cursor) => cursor === END_CURSOR,
  };
}
