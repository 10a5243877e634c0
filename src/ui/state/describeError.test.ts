import { callServer } from '@/core/callServer';
import { startPhone } from '@/testing/phone';
import { describeError } from './describeError';

test('what a broken link names is not there, also when no request can ask for it', async () => {
  await startPhone({ person: 'lin' });
  const answerFor = (conversationRef: string) =>
    callServer('getMessagingConversation', { params: { conversationRef } }).catch(describeError);

  const missing = { title: '内容不存在', canRetry: false };
  expect(await answerFor('nobody')).toMatchObject(missing);
  expect(await answerFor('a..b')).toMatchObject(missing);
  expect(await answerFor('..')).toMatchObject(missing);
});
