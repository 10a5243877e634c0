/*
 * Serves paid transcriptions of voice messages and paid translations of message texts. The result
 * is known and charged for when the request is made; a job only holds it back until its `doneAt`.
 * No timer runs: each query compares that time with the current one and reports the job as running
 * or succeeded. Transcriptions are reused per account and attachment, while each translation
 * request is a new job.
 */
import { randomUUID } from 'node:crypto';
import type { MessagingAudioTranscription } from '@/core/contract/records/messaging';
import type { Account } from '../../accounts';
import { defineArea, defineState } from '../../area';
import { balanceOf, charge } from '../../credits';
import { HttpProblem, invalid, notFound } from '../../problems';
import { visibleAttachment } from './attachments';
import type { StoredAttachment } from './messagingStore';
import { messaging } from './state';
import { shownTo } from './views';

/** Duration of a transcription or translation. */
const WORK_MS = 2500;
const SECONDS_FOR_A_CREDIT = 10;
const TRANSLATION_COST = 1;

/**
 * `credits` and `balanceAfter` are kept from the time of the charge, so later queries repeat the
 * same figures whatever has been spent since.
 */
interface Job {
  id: string;
  accountId: string;
  attachmentId: string;
  doneAt: number;
  text: string;
  credits: number;
  balanceAfter: number;
}

const transcriptions = defineState(() => new Map<string, Job>());
const translations = defineState(
  () => new Map<string, { accountId: string; doneAt: number; translatedText: string }>(),
);

/**
 * Takes the first match in order of insertion. Since a new job is created only when this finds
 * none, an account has at most one per attachment.
 */
const latestOf = (jobs: Map<string, Job>, account: Account, { record }: StoredAttachment) =>
  [...jobs.values()].find((job) => job.accountId === account.id && job.attachmentId === record.id);

/**
 * Rounds up to started blocks of ten seconds: 23 000 ms are 2.3 blocks and cost 3 credits. An
 * unknown duration counts as ten seconds and costs 1.
 */
const costOf = ({ record }: StoredAttachment) =>
  Math.ceil((record.durationMs ?? SECONDS_FOR_A_CREDIT * 1000) / 1000 / SECONDS_FOR_A_CREDIT);

/**
 * Text and charge appear only once the job is done; at exactly `doneAt` it counts as done.
 */
const toTranscription = (job: Job, now: number): MessagingAudioTranscription =>
  job.doneAt > now
    ? { requestId: job.id, status: 'running' }
    : {
        requestId: job.id,
        status: 'succeeded',
        transcriptText: job.text,
        creditsCharged: job.credits,
        balanceAfter: job.balanceAfter,
      };

function mustBeAudio(attachment: StoredAttachment): StoredAttachment {
  if (attachment.record.kind !== 'audio') throw invalid({ attachmentId: 'is no recording' });
  return attachment;
}

/** Translations of the sample messages in other languages. */
const TRANSLATIONS: Record<string, string> = {
  'The kettle sounds like a small river when you listen long enough.': '听得够久，水壶的声音就像一条小河。',
};

export const transcriptionArea = defineArea({
  handlers: {
    getMessagingAudioTranscriptionEstimate(request) {
      const attachment = mustBeAudio(visibleAttachment(request));
      const cached = !!latestOf(transcriptions(request.state), request.account, attachment);
      // A recording that this account has already had transcribed costs nothing more, so any
      // balance from zero up covers it.
      const maximumCredits = cached ? 0 : costOf(attachment);
      const currentBalance = balanceOf(request.account.credits);
      return {
        attachmentId: attachment.record.id,
        maximumCredits,
        currentBalance,
        cached,
        balanceCoversMaximum: currentBalance >= maximumCredits,
      };
    },

    createMessagingAudioTranscription(request) {
      const { account, state, now } = request;
      const attachment = mustBeAudio(visibleAttachment(request));
      const jobs = transcriptions(state);
      const existing = latestOf(jobs, account, attachment);
      // Asking again never charges again, even while the job is running. The reply therefore
      // overrides the stored charge with 0 and gives today's balance.
      if (existing)
        return {
          ...toTranscription(existing, now),
          creditsCharged: 0,
          balanceAfter: balanceOf(account.credits),
        };
      const credits = costOf(attachment);
      // Checked before the charge and before the job is stored, so a refused request leaves
      // nothing behind.
      if (balanceOf(account.credits) < credits) throw new HttpProblem(402, 'INSUFFICIENT_CREDITS');
      charge(account.credits, credits, { type: 'transcription', description: '语音转写' }, now);
      // Has to be built after the charge, because `balanceAfter` reads the reduced balance.
      const job: Job = {
        id: randomUUID(),
        accountId: account.id,
        attachmentId: attachment.record.id,
        doneAt: now + WORK_MS,
        text: attachment.transcript ?? '这是一段刚刚录下的语音。本地服务器听不懂它说了什么，只好写下这一句。',
        credits,
        balanceAfter: balanceOf(account.credits),
      };
      jobs.set(job.id, job);
      return toTranscription(job, now);
    },

    getMessagingAudioTranscription({ param, account, state, now }) {
      const job = transcriptions(state).get(param('requestId'));
      // One comparison covers both an unknown id, which gives undefined, and a job of someone
      // else; the caller can't tell them apart.
      if (job?.accountId !== account.id) throw notFound('transcription');
      return toTranscription(job, now);
    },

    getLatestMessagingAudioTranscription(request) {
      const job = latestOf(transcriptions(request.state), request.account, visibleAttachment(request));
      if (!job) throw notFound('transcription');
      return toTranscription(job, request.now);
    },

    createMessagingMessageTranslation({ param, account, state, now }) {
      const { conversation, me } = messaging(state).find(param('conversationRef'), account.id);
      // Looks only among the messages this user still sees, so a hidden or cleared message can't
      // be translated.
      const message = shownTo(conversation, me).find(({ id }) => id === param('messageId'));
      if (!message?.text || message.isRecalled) throw notFound('message');
      if (balanceOf(account.credits) < TRANSLATION_COST) throw new HttpProblem(402, 'INSUFFICIENT_CREDITS');
      charge(account.credits, TRANSLATION_COST, { type: 'translation', description: '翻译私信' }, now);
      const requestId = randomUUID();
      // A text without an entry comes back unchanged and costs the same credit.
      const translatedText = TRANSLATIONS[message.text] ?? message.text;
      translations(state).set(requestId, { accountId: account.id, doneAt: now + WORK_MS, translatedText });
      return { requestId, status: 'queued' };
    },

    getMessagingMessageTranslation({ param, account, state, now }) {
      const job = translations(state).get(param('requestId'));
      if (job?.accountId !== account.id) throw notFound('translation');
      const { doneAt, translatedText } = job;
      const requestId = param('requestId');
      return doneAt > now
        ? { requestId, status: 'running' }
        : { requestId, status: 'succeeded', translatedText };
    },
  },
});
