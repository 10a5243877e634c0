import type { BrowserContext, Locator, Page } from '@playwright/test';
import { expect, test } from './app';

// Faults of the network and the server after which the app recovers by itself.

/** Opens each address in its own page. */
const openAll = (context: BrowserContext, first: Page, addresses: string[]) =>
  Promise.all(
    addresses.map(async (address, index) => {
      const page = index === 0 ? first : await context.newPage();
      await page.goto(address);
      return page;
    }),
  );

async function expectLoaded(pages: Page[], locators: ((page: Page) => Locator)[]) {
  for (const [index, page] of pages.entries()) {
    await expect(locators[index]?.(page) as Locator).toBeVisible({ timeout: 30_000 });
  }
}

const firstVideo = (page: Page) => page.locator('video').first();

test('the app recovers from lost requests and from the sign-in page of a WiFi network', async ({
  page,
  context,
  control,
}) => {
  const content: Record<string, (page: Page) => Locator> = {
    '/': firstVideo,
    '/contents/archive/kettle-7m30': (each) => each.getByRole('button', { name: '阅读模式', exact: true }),
    '/contents/ebooks/walking-slowly/2': (each) => each.getByText(/^脚步的算术 · /),
    '/contents/ebooks': (each) => each.getByRole('button', { name: /^雨季茶事/ }),
  };
  await control.setNetwork({ hasCaptivePortal: true });
  const pages = await openAll(context, page, Object.keys(content));
  for (const each of pages) await expect(each.getByText('网络不可用').first()).toBeVisible();

  await control.setNetwork({ dropsEvery: 5 });
  await expectLoaded(pages, Object.values(content));
  const isLoaded = () => firstVideo(page).evaluate(({ readyState }: HTMLVideoElement) => readyState > 1);
  await expect.poll(isLoaded).toBe(true);
});

test('pages that were opened during maintenance load by themselves afterwards', async ({
  page,
  context,
  control,
}) => {
  const content: Record<string, (page: Page) => Locator> = {
    '/': firstVideo,
    '/contents': (each) => each.getByRole('button', { name: /^冬至：从今天起/ }),
    '/contents/wiki': (each) => each.getByRole('button', { name: /^泡茶的次序/ }),
    '/contents/scriptures': (each) => each.getByRole('button', { name: /^止水篇/ }),
  };
  await context.clock.install();
  await control.setNetwork({ maintenanceSeconds: 60 });
  const pages = await openAll(context, page, Object.keys(content));
  const unavailable = /^(服务暂时|目录暂)不可用$/;
  for (const each of pages) await expect(each.getByText(unavailable).first()).toBeVisible();

  await control.setNetwork({});
  await control.clearRequests();
  await context.clock.fastForward(50_000);
  const lists = async () =>
    (await control.requests()).filter(({ target }) => target?.startsWith('list')).length;
  expect(await lists()).toBe(0);
  await context.clock.fastForward(26_000);
  await expectLoaded(pages, Object.values(content));
});
