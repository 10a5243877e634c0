import { callServer } from '@/core/callServer';
import { startPhone } from '@/testing/phone';
import { describeError } from './describeError';

test('a broken link leads to "not found", also when its ID is not allowed in a request', async () => {
  await startPhone({ person: 'lin' });
  const answerFor = (conversationRef: string) =>
    callServer('getMessagingConversation', { params: { conversationRef } }).catch(describeError);

  const missing = { title: '内容不存在', canRetry: false };
  expect(await answerFor('nobody')).toMatchObject(missing);
  expect(await answerFor('a..b')).toMatchObject(missing);
  expect(await answerFor('..')).toMatchObject(missing);
});
