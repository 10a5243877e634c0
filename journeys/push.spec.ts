import type { Page } from '@playwright/test';
import { expect, test } from './app';
import { type Notification, payloadOf, tapNotification as tap } from './support/notifications';
import { signIn } from './support/signIn';
import { signOut } from './support/signOut';

const LAST_TAP = 'quillspire.push.last-tap';

const message = (notificationId: string, entityId: string): Notification => ({
  notificationId,
  type: 'dm_message',
  routeKey: 'messaging-conversation',
  entityId,
});

/** Starts the app by a tap on a notification. The phone stores the tap until the app has handled it. */
async function startByTap(page: Page, notification: Notification) {
  // This page does not contain the app, which would handle the tap at once.
  await page.goto('/outbox');
  await page.evaluate(({ key, tapped }) => sessionStorage.setItem(key, tapped), {
    key: LAST_TAP,
    tapped: JSON.stringify(payloadOf(notification)),
  });
  await page.goto('/');
}

test('a tapped notification opens its page once, and does not change a page that is already open', async ({
  page,
}) => {
  await signIn(page, 'lin');
  const goBack = () => page.getByRole('button', { name: '返回' }).tap();
  const field = page.getByRole('textbox', { name: '私信输入框' });

  await startByTap(page, message('n1', 'zhouyou'));
  await expect(page).toHaveURL('/messages/zhouyou');
  expect(await page.evaluate((key) => sessionStorage.getItem(key), LAST_TAP)).toBeNull();
  await field.fill('我在路上');
  await tap(page, message('n2', 'zhouyou'));
  await expect(field).toBeFocused();
  await expect(field).toHaveValue('我在路上');
  await goBack();
  // The tap has opened only one page.
  await expect(page).toHaveURL('/messages');
  await page.getByRole('tab', { name: '视频' }).tap();
  await expect(page).toHaveURL('/videos');

  await tap(page, message('n2', 'zhouyou'));
  await tap(page, { ...message('n3', 'thread-1'), type: 'platform_message', routeKey: 'inbox-thread' });
  await expect(page).toHaveURL('/inbox/thread-1');
  await page.goBack();
  await expect(page).toHaveURL('/videos');

  await tap(page, { ...message('n4', ''), type: 'of-a-later-version' });
  await expect(page).toHaveURL('/messages');
  // The text reader covers the whole page. A tap on a notification closes it.
  await page.getByRole('button', { name: /^通知，新一期：等水开/ }).tap();
  await page.getByRole('button', { name: '阅读模式', exact: true }).tap();
  await expect(page.getByTestId('reader-page-viewport')).toBeVisible();
  await tap(page, { ...message('n5', ''), type: 'daily_content_digest', routeKey: 'content-digest' });
  await expect(page).toHaveURL('/contents');
  await page.getByRole('tab', { name: /^消息/ }).tap();

  // A tap on a notification closes an open sheet. The text is still there when the sheet opens again.
  const title = page.getByRole('textbox', { name: '工单标题' });
  const writeToSupport = async () => {
    await page.getByRole('button', { name: '新建' }).tap();
    await page.getByRole('button', { name: '联系客服' }).tap();
  };
  await writeToSupport();
  await title.fill('没有声音');
  await tap(page, message('n6', 'zhouyou'));
  await expect(field).toBeEditable();
  await expect(title).toBeHidden();
  await goBack();
  await writeToSupport();
  await expect(title).toHaveValue('没有声音');

  // Android reports the same tap again at a later start. The app has to ignore it.
  await startByTap(page, message('n1', 'zhouyou'));
  await expect(page).toHaveURL('/videos');
});

test('a user who has refused notifications finds the way to the settings of the system', async ({ page }) => {
  await page.addInitScript(() => Object.defineProperty(Notification, 'permission', { get: () => 'denied' }));
  await signIn(page, 'lin');
  await page.goto('/me/notifications');
  await expect(page.getByText('系统权限尚未开启')).toBeVisible();
  await expect(page.getByRole('button', { name: '前往系统设置' })).toBeVisible();
});

test('notifications are allowed and switched off by kind, and a sign-out ends them on this phone', async ({
  context,
  control,
  page,
}) => {
  await signIn(page, 'lin');
  await page.goto('/me/notifications');
  await expect(page.getByRole('button', { name: '开启通知' })).toBeVisible();
  // As if the user returned from the system settings.
  await context.grantPermissions(['notifications']);
  await page.evaluate(() => window.dispatchEvent(new Event('visibilitychange')));
  await expect(page.getByText('系统通知权限已开启')).toBeVisible();
  await expect.poll(async () => (await control.pushDevices()).length).toBe(1);

  const messages = page.getByRole('switch', { name: '私信' });
  await control.fault({ on: 'updatePushPreferences', status: 403, code: 'FORBIDDEN', delayMs: 500 });
  await messages.tap();
  await expect(messages).not.toBeChecked();
  await expect(messages).toBeChecked();
  await control.fault({ on: 'updatePushPreferences', drop: 'response' });
  await messages.tap();
  await expect(messages).toBeEnabled();
  await expect(messages).not.toBeChecked();
  await page.reload();
  await expect(messages).not.toBeChecked();

  await control.clearRequests();
  await signOut(page);
  const asked = (await control.requests()).map(({ target }) => target);
  expect(asked).toContain('unregisterPushDevice');
  expect(asked.indexOf('unregisterPushDevice')).toBeLessThan(asked.indexOf('logout'));
  expect(await control.pushDevices()).toEqual([]);
});
