// The performance budget of the core. Each measurement compares two ways of doing the same thing in one run.
import { createParser } from 'eventsource-parser';
import { marked } from 'marked';
import { createOperationClient } from '@/core/operations';
import type { PipelineDependencies } from '@/core/operations/types';
import { assembledText, initialChatStreamState, reduceEvent } from '@/core/streams/chatStream';
import { createChatStreamTransport } from '@/core/streams/chatTransport';
import { createSseParser } from '@/core/streams/sseParser';
import { paginateReaderBlocks } from '@/features/reader/engine/pagination/paginateReaderBlocks';
import { parseReaderDocument } from '@/features/reader/engine/parseReaderDocument';

export interface Measurement {
  what: string;
  against: string;
  budget: string;
  measure(): Promise<string>;
}

/** Other programs can only make a round slower, so a fast round shows best how long the code takes. */
const tenthPercentile = (values: number[]) =>
  values.sort((a, b) => a - b)[Math.floor(values.length / 10)] ?? Number.NaN;

/** Measures both in milliseconds. They take turns, so that a busy moment of the machine affects both. */
async function timeInTurns(one: () => unknown, other: () => unknown, rounds = 61): Promise<[number, number]> {
  const times: [number[], number[]] = [[], []];
  for (let round = -rounds; round < rounds; round += 1) {
    for (const which of round % 2 ? ([0, 1] as const) : ([1, 0] as const)) {
      const startedAt = performance.now();
      await (which === 0 ? one : other)();
      // The first half of the rounds is a warm-up.
      if (round >= 0) times[which].push(performance.now() - startedAt);
    }
  }
  return [tenthPercentile(times[0]), tenthPercentile(times[1])];
}

const ORIGIN = 'https://app.quillspire.example';

async function requestPipeline(): Promise<string> {
  // Few calls make a short round, which other programs interrupt less often.
  const CALLS = 20;
  const note = JSON.stringify({
    id: 'n1',
    title: '晨间的笔记',
    tags: ['止', '观'],
    updatedAt: '2026-02-03T04:05:06Z',
  });
  const answer = async (_url: unknown, _init?: RequestInit) =>
    new Response(note, { headers: { 'Content-Type': 'application/json' } });
  const dependencies: PipelineDependencies = {
    config: { apiOrigin: ORIGIN, profile: 'production' },
    identity: () => ({ appVersion: '1.0.0', installId: 'install_bench' }),
    session: {
      getAccessToken: () => 'token',
      getUserId: () => 'user',
      hasRefresh: () => true,
      refreshOnce: async () => true,
    },
    fetch: answer as typeof fetch,
  };
  const { invoke } = createOperationClient(dependencies);
  const [pipeline, plain] = await timeInTurns(
    async () => {
      for (let call = 0; call < CALLS; call += 1) await invoke('getNote', { params: { path: { id: 'n1' } } });
    },
    async () => {
      for (let call = 0; call < CALLS; call += 1) await (await answer(`${ORIGIN}/api/v1/notes/n1`)).json();
    },
    1000,
  );
  return `${(((pipeline - plain) / CALLS) * 1000).toFixed(1)} µs more`;
}

async function eventParser(): Promise<string> {
  const CHUNK = 1400;
  const events = Array.from({ length: 20_000 }, (_, index) =>
    index % 2
      ? `data: {"type":"text-delta","id":"0","delta":"第${index}句"}\n\n`
      : `id: ${index}\nevent: message.created\ndata: {"conversationRef":"c_${index % 7}","messageId":"m_${index}"}\n\n`,
  );
  const bytes = new TextEncoder().encode(events.join(''));
  const chunks = Array.from({ length: Math.ceil(bytes.length / CHUNK) }, (_, index) =>
    bytes.subarray(index * CHUNK, (index + 1) * CHUNK),
  );

  const ours = () => {
    let characters = 0;
    const parser = createSseParser();
    for (const chunk of chunks) for (const { data } of parser.feed(chunk)) characters += data.length;
    return characters;
  };
  const theirs = () => {
    let characters = 0;
    const decoder = new TextDecoder();
    const parser = createParser({ onEvent: ({ data }) => (characters += data.length) });
    for (const chunk of chunks) parser.feed(decoder.decode(chunk, { stream: true }));
    return characters;
  };
  if (ours() !== theirs()) throw new Error('the parsers read different events');
  const [own, reference] = await timeInTurns(ours, theirs);
  return `${(own / reference).toFixed(2)} ×`;
}

async function streamedReply(): Promise<string> {
  const encoder = new TextEncoder();
  const terminator = encoder.encode('data: [DONE]\n\n');
  const part = encoder.encode('data: {"type":"text-delta","id":"0","delta":"一句话，"}\n\n');

  /** Reads a whole reply like a screen, which needs the text so far after every part. */
  const readReply = (parts: number) => async () => {
    let left = parts;
    const body = new ReadableStream<Uint8Array>({
      pull(controller) {
        controller.enqueue(left > 0 ? part : terminator);
        if (left-- === 0) controller.close();
      },
    });
    const transport = createChatStreamTransport({
      request: async () => new Response(body, { headers: { 'Content-Type': 'text/event-stream' } }),
    });
    const { events } = await transport.open({ operationId: 'sendMessage', path: '/', body: {} });
    let state = initialChatStreamState;
    let text = '';
    for await (const event of events) {
      state = reduceEvent(state, event);
      text = assembledText(state);
    }
    if (state.status !== 'done' || text.length !== parts * 4) throw new Error('the reply was not read whole');
  };
  const [long, tenShort] = await timeInTurns(readReply(10_000), async () => {
    for (let reply = 0; reply < 10; reply += 1) await readReply(1000)();
  });
  return `${((long / tenShort) * 10).toFixed(1)} ×`;
}

async function readerText(): Promise<string> {
  const LENGTH = 1_000_000;
  const chapter = [
    '## 河边的灯',
    '河边的灯一盏一盏亮起来。有人收起鱼竿，有人还坐着，看水面上最后一点光慢慢暗下去。'.repeat(3),
    '“明天再来，”他说，“水会高 3.5 厘米。”[^1] 我们沿着**堤岸**往回走，谁也没有再说话……'.repeat(2),
    '- 一盏灯\n- 两盏灯，还有[桥](https://quillspire.example/bridge)',
    '| 时辰 | 水位 |\n| --- | --- |\n| 酉时 | 低 |',
    '> 水不等人，人可以等水。',
  ].join('\n\n');
  const text = `${chapter}\n\n`.repeat(Math.ceil(LENGTH / chapter.length)).slice(0, LENGTH);
  const page = { width: 390, height: 560, fontSize: 24, lineHeight: 1.75, letterSpacing: 0 };
  const [own, reference] = await timeInTurns(
    () =>
      paginateReaderBlocks(parseReaderDocument(text, { markdown: true }), { ...page, pageWidth: 'medium' }),
    () => marked.parse(text),
  );
  return `${(own / reference).toFixed(2)} ×`;
}

export const measurements: Measurement[] = [
  {
    what: 'one call through the request pipeline',
    against: 'the same local function alone',
    budget: '50 µs more',
    measure: requestPipeline,
  },
  {
    what: 'parsing a stream of server events',
    against: 'eventsource-parser on the same bytes',
    budget: '1.0 ×',
    measure: eventParser,
  },
  {
    what: 'a streamed reply of 10,000 parts',
    against: 'one of 1,000 parts',
    budget: '11 ×',
    measure: streamedReply,
  },
  {
    what: 'parsing and paginating a text of a million characters',
    against: 'marked parsing the same text',
    budget: '1.0 ×',
    measure: readerText,
  },
];
