import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { createPaidTask } from './createPaidTask';

/** A finished translation never changes. Only a failed one is requested again. */
const runTranslation = createPaidTask((status) => status === 'failed');

/** Returns the message in simplified Chinese, or why there is no translation yet. Rejects when a request fails. */
export async function translate({ id, conversationRef }: MessagingMessage): Promise<string> {
  const { status, translatedText } = await runTranslation(
    id,
    (key) =>
      callServer('createMessagingMessageTranslation', {
        params: { conversationRef, messageId: id },
        body: { targetLanguage: 'zh-Hans' },
        key,
      }),
    (requestId) => callServer('getMessagingMessageTranslation', { params: { requestId } }),
  );
  return translatedText || (status === 'failed' ? '翻译失败' : '翻译仍在处理中');
}
