import { randomUUID } from 'node:crypto';
import type { AiSource } from '@/core/contract/records/assistant';
import type { ChatStreamPart } from '@/core/streams/chatStream';
import { defineState } from '../../area';
import { balanceOf, charge } from '../../credits';
import type { OperationRequest } from '../../operation';
import { HttpProblem } from '../../problems';
import { answerTo } from './answers';
import { BACKUP_MODEL } from './modelMenu';

export interface Reply {
  id: string;
  content: string;
  /** Null for a partial reply, which is free. */
  credits: number | null;
  sources: AiSource[];
}

interface Question {
  text: string;
  /** Repeating a question with the same ID does not charge it again. */
  clientMessageId?: string;
  conversationId: string;
  model: string;
  /** For the ledger. */
  reason: { type: string; description: string };
  /** Whether the credits are settled later. */
  isPending?: boolean;
  /** Stores the reply. Called once, even if the client has disconnected. */
  save(reply: Reply): void;
}

/** A word in the question decides how the reply ends. */
const ENDINGS = {
  refused: '拒绝',
  failed: '出错',
  cut: '断开',
  silent: '沉默',
} as const;
const FALLBACK_WORD = '换模型';
const SOURCES_WORD = '出处';
/** If the question contains this word, the first half of the reply is stored as if it were complete. */
const HALF_WORD = '半截';

const SOURCES: AiSource[] = [
  { title: '等水开', url: null, corpusSlug: 'archive' },
  { title: '给房间减东西', url: null, corpusSlug: 'wiki' },
  { title: '写给夜晚的信 · 第二章', url: null, corpusSlug: 'letters-to-the-night' },
];

const LONG_REPLY = 1000;

const storedReplies = defineState(() => new Map<string, Reply & { credits: number }>());

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

export function streamReply(
  { account, state, now, disconnect }: Pick<OperationRequest, 'account' | 'state' | 'now' | 'disconnect'>,
  question: Question,
): Response {
  const { text, clientMessageId, conversationId, model } = question;
  const key = `${account.id} ${clientMessageId}`;
  const stored = clientMessageId && storedReplies(state).get(key);
  if (!stored && balanceOf(account.credits) <= 0) throw new HttpProblem(402, 'INSUFFICIENT_CREDITS');

  const ending = Object.entries(ENDINGS).find(([, word]) => text.includes(word))?.[0];
  const pieces = stored ? [stored.content] : answerTo(text);
  const reply = stored || {
    id: randomUUID(),
    content: pieces.join(''),
    credits: Math.min(12, balanceOf(account.credits)),
    sources: text.includes(SOURCES_WORD) ? SOURCES : [],
  };
  let hasNothingToStore = stored !== undefined || ending === 'refused' || ending === 'failed';
  const finish = () => {
    // A repeat of the question may have stored its reply in the meantime.
    if (hasNothingToStore || (clientMessageId && storedReplies(state).has(key))) return;
    hasNothingToStore = true;
    if (clientMessageId) storedReplies(state).set(key, reply);
    charge(account.credits, reply.credits, question.reason, now);
    question.save(reply);
  };

  async function* parts(): AsyncGenerator<ChatStreamPart | 'cut'> {
    const hasFallback = text.includes(FALLBACK_WORD);
    const modelUsed = hasFallback ? BACKUP_MODEL : model;
    yield { type: 'start', messageId: reply.id, messageMetadata: { conversationId, modelUsed } };
    if (hasFallback) {
      yield { type: 'data-model-fallback', data: { requestedModel: model, actualModel: BACKUP_MODEL } };
    }
    await wait(state.writingPaceMs * 10);
    if (ending === 'refused' && !stored) {
      yield { type: 'data-gateway-refusal', data: { refusalText: '这个问题我不能回答，换一个问法试试。' } };
      yield { type: 'finish' };
      return;
    }
    if (reply.sources.length > 0) yield { type: 'data-rag-sources', data: reply.sources };
    yield { type: 'text-start', id: '0' };
    for (const [index, delta] of pieces.entries()) {
      yield { type: 'text-delta', id: '0', delta };
      const isHalf = index === Math.floor(pieces.length / 2);
      if (isHalf && text.includes(HALF_WORD) && !stored) {
        hasNothingToStore = true;
        question.save({ ...reply, content: pieces.slice(0, index + 1).join(''), credits: null });
      }
      if (isHalf && ending === 'failed') {
        yield { type: 'error', errorText: '模型暂时没有回应，本次未扣费。', errorCode: 'MODEL_UNAVAILABLE' };
        yield { type: 'finish' };
        return;
      }
      if (isHalf && ending === 'cut' && !stored) return yield 'cut';
      if (isHalf && ending === 'silent' && !stored) await new Promise(() => {});
      // Very long replies are sent as fast as the client can read them.
      if (pieces.length < LONG_REPLY || index % 50 === 0) await wait(state.writingPaceMs);
    }
    yield { type: 'text-end', id: '0' };
    finish();
    yield { type: 'data-credit', data: { credits: reply.credits, pending: question.isPending ?? false } };
    yield { type: 'finish' };
  }

  const source = parts();
  const body = new ReadableStream<string>({
    async pull(controller) {
      const { done, value } = await source.next();
      if (value === 'cut') {
        finish();
        disconnect();
      } else if (done) {
        controller.enqueue('data: [DONE]\n\n');
        controller.close();
      } else controller.enqueue(`data: ${JSON.stringify(value)}\n\n`);
    },
    // The reply is finished and stored even if the client disconnects.
    cancel: finish,
  });
  return new Response(body.pipeThrough(new TextEncoderStream()), {
    headers: { 'Content-Type': 'text/event-stream' },
  });
}
