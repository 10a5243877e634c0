import { callServer } from '@/core/callServer';
import type { ChatAttachment } from '@/core/contract/records/assistant';
import { startPhone } from '@/testing/phone';
import { decideOcr, deleteAttachment } from './attachmentActions';
import { fetchAttachments } from './fetchAttachments';

const read = (attachmentId: string) => callServer('getAttachment', { params: { attachmentId } });
const balance = async () => (await callServer('getCreditBalance')).balance;

test('deleted attachments are left out, and those that cannot be fetched keep their state', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const before = await fetchAttachments(['letter', 'lost', 'map']);
  const names = ({ attachments }: { attachments: ChatAttachment[] }) => attachments.map(({ id }) => id);
  expect(before.failedCount).toBe(0);
  expect(names(before)).toEqual(['letter', 'map']);

  await server.fault({ on: 'getAttachment', status: 500 });
  expect(await fetchAttachments(['letter', 'lost', 'map'], before.attachments)).toEqual({
    attachments: before.attachments,
    failedCount: 1,
  });
  await server.fault({ on: 'getAttachment', status: 500, times: 9 });
  await expect(fetchAttachments(['letter', 'map'], before.attachments)).rejects.toMatchObject({
    status: 500,
  });
});

test('text recognition is paid once, however often the response is lost', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const page = await read('recipe-1');
  const before = await balance();
  const cost = page.ocrQuote?.estimatedCredits ?? Number.NaN;

  await server.fault({ on: 'decideAttachmentProcessing', drop: 'response' });
  await server.fault({ on: 'getAttachment', status: 503, times: 9 });
  expect(await decideOcr(page, 'run')).toMatch('结果不确定');
  await server.clearFaults();
  expect(await decideOcr(page, 'run')).toBe('已确认 OCR 处理');
  expect(await balance()).toBe(before - cost);

  // After a lost response, the attachment's current status decides.
  await server.fault({ on: 'decideAttachmentProcessing', drop: 'response' });
  expect(await decideOcr(await read('recipe-2'), 'decline')).toBe('已跳过 OCR');
  await server.fault({ on: 'deleteAttachment', drop: 'response' });
  expect(await deleteAttachment(await read('recipe-2'))).toBe('附件已进入删除流程');
});

test('an expired offer costs nothing, and neither does one that is too expensive', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const before = await balance();
  const page = await read('recipe-1');
  expect(await decideOcr(await read('whole-book'), 'run')).toMatch('余额不足');
  await server.advanceClock(11 * 60_000);
  expect(await decideOcr(page, 'run')).toBe('确认失败，报价可能已过期');
  expect(await balance()).toBe(before);
  expect(await decideOcr(await read('recipe-1'), 'run')).toBe('已确认 OCR 处理');
});
