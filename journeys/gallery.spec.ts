import { resolve } from 'node:path';
import { expect, test } from '@playwright/test';
import { startBackend } from '../local-backend/server';
import { build } from './setup';

const SECOND_TAP_MS = 300;

test.beforeAll(() => {
  test.setTimeout(0);
  build('--gallery');
});

test('the gallery opens, and its list keeps the scroll position when rows are added', async ({ page }) => {
  const backend = await startBackend({ app: { directory: resolve(__dirname, '../dist-gallery') } });
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  await page.goto(backend.url);
  const section = page.getByTestId('gallery-Server data-light');
  const list = section.getByTestId('gallery-list');
  const press = (name: string) => section.getByRole('button', { name }).click();
  const row = (number: number) => list.getByText(new RegExp(`^第 ${number} 行`));
  /** Distance between a row and the upper edge of the list. */
  const placeOf = async (number: number) =>
    Math.round(((await row(number).boundingBox())?.y ?? 0) - ((await list.boundingBox())?.y ?? 0));

  await list.scrollIntoViewIfNeeded();
  await list.evaluate((element) => {
    element.scrollTop = 600;
  });
  await expect(row(12)).toBeInViewport();
  const place = await placeOf(12);
  await press('上面来了新行');
  await expect.poll(() => placeOf(12)).toBe(place);
  await press('离开列表');
  await press('上面来了新行');
  // The same button has just closed the list. A press within this time would count as a double tap, and be ignored.
  await page.waitForTimeout(SECOND_TAP_MS);
  await press('回到列表');
  await expect.poll(() => placeOf(12)).toBe(place);

  await press('让下一页失败');
  await list.evaluate((element) => {
    element.scrollTop = element.scrollHeight;
  });
  await expect(list.getByText('加载更多失败了。')).toBeVisible();
  await press('让下一页成功');
  await list.getByRole('button', { name: '重试' }).click();
  await expect(row(21)).toBeAttached();

  // Rows that have arrived at the top do not make the list jump when the user scrolls again.
  await press('回到顶部');
  await expect.poll(() => list.evaluate(({ scrollTop }) => scrollTop)).toBe(0);
  await press('上面来了新行');
  await expect(row(-8)).toBeInViewport();
  const top = await placeOf(-8);
  await list.evaluate((element) => {
    element.scrollTop = 40;
  });
  await press('上面来了新行');
  await expect(row(-11)).toBeAttached();
  await expect.poll(() => placeOf(-8)).toBe(top - 40);
  expect(errors).toEqual([]);
  await backend.stop();
});
