import type {
  MessagingAttachment,
  MessagingAudioTranscription,
  MessagingTranscriptionEstimate,
} from '@/core/contract/records/messaging';

const DISCLAIMER = '转写可能有误';

function describeRecording({ durationMs = 0 }: Pick<MessagingAttachment, 'durationMs'>): string {
  const isKnown = durationMs > 0 && Number.isFinite(durationMs);
  return isKnown ? `这段 ${Math.ceil(durationMs / 1000)} 秒语音` : '这段语音';
}

/** What the user agrees to before a transcription. */
export function transcriptionConfirmBody(
  attachment: Pick<MessagingAttachment, 'id' | 'durationMs'>,
  estimate: MessagingTranscriptionEstimate | null,
): string {
  const subject = describeRecording(attachment);
  const { maximumCredits = 0, currentBalance = 0, cached = false, balanceCoversMaximum } = estimate ?? {};
  const isUsableEstimate =
    estimate?.attachmentId === attachment.id &&
    Number.isInteger(maximumCredits) &&
    maximumCredits >= 0 &&
    Number.isInteger(currentBalance);
  if (!isUsableEstimate || (maximumCredits === 0 && !cached)) {
    return `${subject}将交由第三方语音转写服务处理，并消耗积分；同一段语音只收一次，再次查看不再扣费。`;
  }
  const lead = `${subject}将交由第三方语音转写服务处理。`;
  const balance = `当前余额 ${currentBalance} 积分。`;
  const limit = `本次费用上限为 ${maximumCredits} 积分，${balance}`;
  if (cached) {
    const cost = maximumCredits > 0 ? limit : `本次不扣积分。${balance}`;
    return `${lead}这段语音已转写过，将直接读取已有结果。${cost}`;
  }
  return `${lead}${limit}${
    balanceCoversMaximum
      ? '费用上限不是预留或最终扣费，实际消耗以完成后的结算为准。'
      : '当前余额低于最坏情况下的费用上限，但实际能否完成仍以服务端结算为准。'
  }`;
}

export type TranscriptionOutcome = { kind: 'failed' | 'pending' } | { kind: 'text'; text: string };

export function transcriptionOutcome({
  status,
  transcriptText = '',
}: MessagingAudioTranscription): TranscriptionOutcome {
  if (status === 'failed' || status === 'expired') return { kind: 'failed' };
  const text = transcriptText.trim();
  return status === 'succeeded' && text ? { kind: 'text', text } : { kind: 'pending' };
}

export const isRunning = (transcription: MessagingAudioTranscription | undefined): boolean =>
  transcription?.status === 'queued' || transcription?.status === 'running';

/** The cost of a finished transcription, if the server has returned it. */
function settlement({
  creditsCharged = Number.NaN,
  balanceAfter,
}: MessagingAudioTranscription): string | null {
  if (!(creditsCharged >= 0 && Number.isFinite(creditsCharged))) return null;
  const cost = creditsCharged === 0 ? '本次未扣积分' : `本次消耗 ${creditsCharged} 积分`;
  return Number.isFinite(balanceAfter) ? `${cost}，余额 ${balanceAfter} 积分` : cost;
}

/**
 * The card below a voice message; null when there is nothing to show. `showsCost` is for users who have just paid for
 * the transcription.
 */
export function transcriptCard(
  transcription: MessagingAudioTranscription | undefined,
  showsCost: boolean,
): { body: string; micro: string } | null {
  if (!transcription) return null;
  if (isRunning(transcription)) return { body: '转写中…', micro: `${DISCLAIMER} · 请稍候` };
  const outcome = transcriptionOutcome(transcription);
  if (outcome.kind !== 'text') return null;
  const cost = showsCost ? settlement(transcription) : null;
  return { body: outcome.text, micro: cost ? `${DISCLAIMER} · ${cost}` : DISCLAIMER };
}
