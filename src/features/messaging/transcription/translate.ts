import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { createPaidTask } from './createPaidTask';

/** A message does not change, and neither does what it says in another language. */
const work = createPaidTask((status) => status === 'failed');

/** A message in simplified Chinese, or why there is none yet. Rejects when nobody knows. */
export async function translate({ id, conversationRef }: MessagingMessage): Promise<string> {
  const { status, translatedText } = await work(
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
