import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';

const POLL_MS = 1500;
const PATIENCE_MS = 30_000;

/** A message in simplified Chinese, or why there is none yet. Rejects when nobody knows. */
export async function translate({ id, conversationRef }: MessagingMessage): Promise<string> {
  const deadline = Date.now() + PATIENCE_MS;
  let job = await callServer('createMessagingMessageTranslation', {
    params: { conversationRef, messageId: id },
    body: { targetLanguage: 'zh-Hans' },
  });
  while ((job.status === 'queued' || job.status === 'running') && Date.now() < deadline) {
    await new Promise((resolve) => setTimeout(resolve, POLL_MS));
    job = await callServer('getMessagingMessageTranslation', { params: { requestId: job.requestId } });
  }
  return job.translatedText || (job.status === 'failed' ? '翻译失败' : '翻译仍在处理中');
}
