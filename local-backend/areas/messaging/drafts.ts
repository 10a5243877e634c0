import { randomUUID } from 'node:crypto';
import type { Account } from '../../accounts';
import { defineArea, defineState } from '../../area';
import { balanceOf, charge } from '../../credits';
import type { OperationRequest } from '../../operation';
import { HttpProblem, notFound } from '../../problems';
import { messaging } from './state';
import { shownTo } from './views';

const WORK_MS = 2500;
const COST = 2;
/** The model has no reply to a message that contains this. */
const FAILING_TEXT = '写不出';

type InConversation = Pick<OperationRequest<'getMessagingConversation'>, 'param' | 'account' | 'state'>;

const replies = defineState(
  () => new Map<string, { accountId: string; doneAt: number; draftText: string | null }>(),
);

const answerTo = (text: string) =>
  /[？?]/.test(text)
    ? '我想一想，晚一点告诉你。不急的话，明天见面说？'
    : '看到了，谢谢你告诉我。你那边今天怎么样？';

function messageOf({ param, account, state }: InConversation, id: string) {
  const { conversation, me } = messaging(state).find(param('conversationRef'), account.id);
  const message = shownTo(conversation, me).find((each) => each.id === id);
  if (!message || message.isRecalled) throw notFound('message');
  return message;
}

function chargeUser({ credits }: Account, now: number): void {
  if (balanceOf(credits) < COST) throw new HttpProblem(402, 'INSUFFICIENT_CREDITS');
  charge(credits, COST, { type: 'message_draft', description: 'AI 起草私信' }, now);
}

export const messageDraftArea = defineArea({
  handlers: {
    createMessagingReplyDraft(request) {
      const { account, body, state, now } = request;
      const { text } = messageOf(request, body.throughMessageId);
      chargeUser(account, now);
      const requestId = randomUUID();
      const draftText = text.includes(FAILING_TEXT) ? null : answerTo(text);
      replies(state).set(requestId, { accountId: account.id, doneAt: now + WORK_MS, draftText });
      return { requestId, status: 'queued' };
    },

    getMessagingReplyDraft({ param, account, state, now }) {
      const requestId = param('replyDraftRequestId');
      const job = replies(state).get(requestId);
      if (job?.accountId !== account.id) throw notFound('draft');
      if (job.doneAt > now) return { requestId, status: 'running' };
      return job.draftText === null
        ? { requestId, status: 'failed' }
        : { requestId, status: 'succeeded', draftText: job.draftText };
    },

    createMessagingForwardDraft(request) {
      const { text } = messageOf(request, request.param('messageId'));
      chargeUser(request.account, request.now);
      return { draftText: `想把这句话转给你：“${text}”` };
    },
  },
});
