import { rereadUserRecords } from '@/core/cache/rereadUserRecords';
import { callServer } from '@/core/callServer';
import { hasNeverLeft, isApiError } from '@/core/operations';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { NOT_SENT } from '@/ui/state/describeError';
import { isRunning, transcriptionOutcome } from './transcriptionRules';

const POLL_MS = 2000;
const PATIENCE_MS = 60_000;

/**
 * Has a recording written down. The text goes into the cache, from which its card is drawn; `say` hears what went wrong.
 */
export async function transcribe(
  userId: string,
  attachmentId: string,
  say: (problem: string) => void,
): Promise<void> {
  const { queryClient } = services();
  const { queryKey } = userQuery(userId, 'getLatestMessagingAudioTranscription', { attachmentId });
  const before = queryClient.getQueryData(queryKey);
  await queryClient.cancelQueries({ queryKey });
  queryClient.setQueryData(queryKey, { requestId: '', status: 'running' });
  try {
    const deadline = Date.now() + PATIENCE_MS;
    let current = await callServer('createMessagingAudioTranscription', { params: { attachmentId } });
    while (isRunning(current) && Date.now() < deadline) {
      await new Promise((resolve) => setTimeout(resolve, POLL_MS));
      const { requestId } = current;
      current = await callServer('getMessagingAudioTranscription', { params: { requestId } });
    }
    queryClient.setQueryData(queryKey, current);
    const { kind } = transcriptionOutcome(current);
    if (kind === 'failed') say('转写失败，可长按语音重试');
    else if (kind === 'pending') say('转写仍在处理中，稍后回到这条语音查看');
    else await rereadUserRecords(queryClient, userId, 'getCreditBalance');
  } catch (error) {
    queryClient.setQueryData(queryKey, before ?? { requestId: '', status: 'failed' });
    const isTooPoor = isApiError(error) && error.status === 402;
    if (hasNeverLeft(error)) say(NOT_SENT);
    else say(isTooPoor ? '积分不足，无法转写' : '转写结果不确定，可稍后重新查询');
    // The work may have begun all the same.
    queryClient.invalidateQueries({ queryKey });
  }
}
