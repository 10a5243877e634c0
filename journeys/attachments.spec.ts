import { expect, test } from './app';
import { signIn } from './support/signIn';

test('two presses pay for one text recognition, and status changes appear by themselves', async ({
  page,
  context,
  control,
}) => {
  await control.setFlags({ ai_features: true });
  await signIn(page, 'lin');
  await page.goto('/chat/old-papers/attachments');
  const size = (name: string) => page.getByText(name);
  const read = page.getByRole('button', { name: '确认处理 菜谱第一页.jpg' });

  await control.fault({ on: 'decideAttachmentProcessing', delayMs: 500 });
  await read.dblclick();
  await expect(page.getByText('已确认 OCR 处理')).toBeVisible();
  await expect(size('处理中 · 1800 KB')).toBeVisible();
  await expect(size('就绪 · 1800 KB')).toBeVisible();
  const decisions = (await control.requests()).filter(
    ({ target }) => target === 'decideAttachmentProcessing',
  );
  expect(decisions).toHaveLength(1);

  // A change that happens while the phone is offline is shown once it is online again.
  await context.setOffline(true);
  await expect(page.getByText('离线 · 显示的是最近内容')).toBeVisible();
  await control.setAttachmentStatus({ id: 'envelope', status: 'failed' });
  await context.setOffline(false);
  await expect(size('失败 · 402 KB')).toBeVisible();

  await page.getByRole('button', { name: '删除附件 信封.jpg' }).click();
  await expect(size('删除中 · 402 KB')).toBeVisible();
  await expect(page.getByText('信封.jpg')).toHaveCount(0);
});
