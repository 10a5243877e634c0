import type { BrowserContext, Locator, Page } from '@playwright/test';
import { expect, test } from './app';

// What the line and the server do to people, who only wait for it to pass.

/** Opens each address in a page of its own, in sight. */
const openAll = (context: BrowserContext, first: Page, addresses: string[]) =>
  Promise.all(
    addresses.map(async (address, index) => {
      const page = index === 0 ? first : await context.newPage();
      await page.goto(address);
      return page;
    }),
  );

async function expectWhole(pages: Page[], signs: ((page: Page) => Locator)[]) {
  for (const [index, page] of pages.entries()) {
    await expect(signs[index]?.(page) as Locator).toBeVisible({ timeout: 30_000 });
  }
}

const clip = (page: Page) => page.locator('video').first();

test('a line that loses requests and a WiFi that asks for a sign-in leave nothing broken', async ({
  page,
  context,
  control,
}) => {
  const whole: Record<string, (page: Page) => Locator> = {
    '/': clip,
    '/contents/archive/kettle-7m30': (each) => each.getByRole('button', { name: '阅读模式', exact: true }),
    '/contents/ebooks/walking-slowly/2': (each) => each.getByText(/^脚步的算术 · /),
    '/contents/ebooks': (each) => each.getByRole('button', { name: /^雨季茶事/ }),
  };
  await control.setNetwork({ hasCaptivePortal: true });
  const pages = await openAll(context, page, Object.keys(whole));
  for (const each of pages) await expect(each.getByText('网络不可用').first()).toBeVisible();

  await control.setNetwork({ dropsEvery: 5 });
  await expectWhole(pages, Object.values(whole));
  const isLoaded = () => clip(page).evaluate(({ readyState }: HTMLVideoElement) => readyState > 1);
  await expect.poll(isLoaded).toBe(true);
});

test('who opens the app while the server rests need not do anything', async ({ page, context, control }) => {
  const whole: Record<string, (page: Page) => Locator> = {
    '/': clip,
    '/contents': (each) => each.getByRole('button', { name: /^冬至：从今天起/ }),
    '/contents/wiki': (each) => each.getByRole('button', { name: /^泡茶的次序/ }),
    '/contents/scriptures': (each) => each.getByRole('button', { name: /^止水篇/ }),
  };
  await context.clock.install();
  await control.setNetwork({ maintenanceSeconds: 60 });
  const pages = await openAll(context, page, Object.keys(whole));
  const isAway = /^(服务暂时|目录暂)不可用$/;
  for (const each of pages) await expect(each.getByText(isAway).first()).toBeVisible();

  await control.setNetwork({});
  await control.clearRequests();
  await context.clock.fastForward(50_000);
  const lists = async () =>
    (await control.requests()).filter(({ target }) => target?.startsWith('list')).length;
  expect(await lists()).toBe(0);
  await context.clock.fastForward(26_000);
  await expectWhole(pages, Object.values(whole));
});
