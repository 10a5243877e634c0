import type { Page } from '@playwright/test';
import { expect, test } from './app';
import { signIn } from './support/signIn';

const QUESTION = '为什么雨天适合读书？';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });
const rows = (page: Page) => page.getByRole('button', { name: `研究，${QUESTION}，` });

test.beforeEach(async ({ control, page }) => {
  await control.setFlags({ ai_features: true });
  await signIn(page, 'lin');
  await page.goto('/messages/research');
  await page.getByRole('textbox', { name: '研究问题' }).fill(QUESTION);
});

test('a job is followed until its report although the connection is interrupted, and then deleted', async ({
  control,
  page,
}) => {
  await button(page, '开始研究').dblclick();
  await expect(page.getByText(/实时连接 open · 事件 [1-9]/)).toBeVisible();
  await control.cutStreams();
  await expect(page.getByText('来源 4 条')).toBeVisible({ timeout: 30_000 });
  await expect(page.getByText('冻结 300 积分 · 已计 176 · 返还 124')).toBeVisible();
  await expect(page.getByText(/实时连接 closed · 事件 \d+ · 断点 0/)).toBeVisible();

  await page.reload();
  await button(page, '从历史删除').click();
  await button(page, '确认删除任务').click();
  await expect(page.getByText('已从研究历史移除')).toBeVisible();
  await expect(page.getByText('最长的夜晚')).toBeVisible();
  await expect(rows(page)).toHaveCount(0);
});

test('a question whose response is lost stays in the field after a reload, and starts no second job', async ({
  control,
  page,
}) => {
  // The app retries the request once by itself.
  await control.fault({ on: 'createResearchJob', drop: 'response', times: 2 });
  await button(page, '开始研究').click();
  await expect(page.getByText('创建结果不确定，请下拉刷新对账')).toBeVisible();
  await page.reload();
  await expect(page.getByRole('textbox', { name: '研究问题' })).toHaveValue(QUESTION);
  await button(page, '开始研究').click();
  await page.waitForURL(/\/research\/[\w-]+$/);
  await button(page, '返回').click();
  await expect(rows(page)).toHaveCount(1);
  await expect(page.getByRole('textbox', { name: '研究问题' })).toHaveValue('');
});
