import type { Page } from '@playwright/test';
import { expect, test } from './app';
import { signIn } from './support/signIn';

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();

test('a user with two phones loses neither saved changes nor unsent texts', async ({
  browser,
  control,
  page: first,
}) => {
  // Two phones need more time on a busy machine.
  test.setTimeout(4 * 60_000);
  await control.setFlags({ ai_features: true });
  const second = await (await browser.newContext()).newPage();
  const phones = [first, second];
  await second.clock.install();
  await Promise.all(phones.map((phone) => signIn(phone, 'lin')));

  await test.step('the profile', async () => {
    await Promise.all(phones.map((phone) => phone.goto('/me/profile')));
    await field(second, '个人简介').fill('住在河边。');
    await field(first, '昵称').fill('林间小路');
    await press(first, '保存');
    await expect(first.getByText('已保存')).toBeVisible();
    await press(second, '保存');
    await expect(second.getByText('已保存')).toBeVisible();
    await expect(field(second, '昵称')).toHaveValue('林间小路');
    await first.reload();
    await expect(field(first, '昵称')).toHaveValue('林间小路');
    await expect(field(first, '个人简介')).toHaveValue('住在河边。');
  });

  await test.step('the settings', async () => {
    await Promise.all(phones.map((phone) => phone.goto('/me/preferences')));
    await expect(field(second, '显示名称')).toHaveValue('林间小路');
    await field(first, '个性化指令').fill('请说得慢一点。');
    await press(first, '保存');
    await expect(first.getByText('有未保存的改动')).toBeHidden();
    await second.clock.fastForward(60_000);
    await expect(field(second, '个性化指令')).toHaveValue('请说得慢一点。');
    await field(second, '显示名称').fill('林间');
    await press(second, '保存');
    await expect(second.getByText('有未保存的改动')).toBeHidden();
    await first.reload();
    await expect(field(first, '显示名称')).toHaveValue('林间');
    await expect(field(first, '个性化指令')).toHaveValue('请说得慢一点。');
  });

  await test.step('a note', async () => {
    await first.goto('/contents/notes');
    await press(first, '新建手记');
    await field(first, '手记正文').fill('要在两台手机上看的。');
    await press(first, '保存手记');
    const note = first.getByRole('button', { name: /要在两台手机上看的。/ });
    await note.tap();
    await expect(field(first, '批注')).toBeVisible();
    await second.goto(new URL(first.url()).pathname);
    await field(second, '批注').fill('写到一半。');
    await press(first, '删除');
    await expect(first.getByText('已删除')).toBeVisible();
    await press(second, '保存批注');
    await expect(second.getByText('内容不存在')).toBeVisible();
    await expect(second.getByText('写到一半。')).toBeVisible();
    await expect(second.getByRole('link', { name: '复制' })).toBeVisible();
  });

  await test.step('a question to the assistant', async () => {
    await Promise.all(phones.map((phone) => phone.goto('/chat/quiet-evenings')));
    await field(second, '消息输入框').fill('问到一半。');
    await field(first, '消息输入框').fill('短一点');
    await press(first, '发送');
    await expect(first.getByText(/^本条约 12 积分 · 余额/)).toBeVisible();
    // The user returns to the second phone.
    await second.clock.fastForward(60_000);
    await second.evaluate(() => dispatchEvent(new Event('visibilitychange')));
    await expect(second.getByText('短一点')).toBeVisible();
    await press(first, '会话菜单');
    await press(first, '删除会话');
    await press(first, '确认删除');
    await expect(first).not.toHaveURL(/quiet-evenings/);
    await press(second, '发送');
    await expect(second.getByText('这个会话已不存在')).toBeVisible();
    await expect(second.getByText('问到一半。')).toBeVisible();
    await expect(second.getByRole('link', { name: '复制' })).toBeVisible();
  });

  await test.step('a conversation whose menu is open', async () => {
    await Promise.all(phones.map((phone) => phone.goto('/chat/one-line-a-day')));
    await press(second, '会话菜单');
    await press(first, '会话菜单');
    await press(first, '删除会话');
    await press(first, '确认删除');
    await expect(first).not.toHaveURL(/one-line-a-day/);
    await second.clock.fastForward(60_000);
    await second.evaluate(() => dispatchEvent(new Event('visibilitychange')));
    await expect(second.getByText('这个会话已不存在')).toBeVisible();
    await press(second, '返回');
    await expect(second).not.toHaveURL(/one-line-a-day/);
  });
});
