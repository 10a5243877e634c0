import type { Page } from '@playwright/test';
import { expect, test } from './app';
import { signIn } from './support/signIn';

const VIDEO = 'archive%3Acaomu-00048';

/** All fields whose text is sent: page, name of the field, button and operation. */
const FIELDS = [
  ['/messages/zhouyou', '私信输入框', '发送', 'sendMessagingMessage'],
  ['/chat/not-begun', '消息输入框', '发送', 'sendMessage'],
  [`/engagement/${VIDEO}/chat`, '问一个问题', '发送问题', 'sendPageChatMessage'],
  [`/engagement/${VIDEO}/comments`, '写评论', '发送评论', 'createComment'],
  ['/contents/notes', '手记正文', '保存手记', 'createNote'],
] as const;

/**
 * Simulates an input method: `spell` sets the letters that are being composed, and `choose` replaces them with a word.
 */
async function inputMethod(page: Page) {
  const keyboard = await page.context().newCDPSession(page);
  return {
    spell: (text: string) =>
      keyboard.send('Input.imeSetComposition', {
        text,
        selectionStart: text.length,
        selectionEnd: text.length,
      }),
    choose: (text: string) => keyboard.send('Input.insertText', { text }),
  };
}

test('in every field, a response does not change the text that is being composed', async ({
  control,
  page,
}) => {
  await control.setFlags({ ai_features: true });
  await signIn(page, 'lin');
  const { spell, choose } = await inputMethod(page);

  for (const [address, name, button, on] of FIELDS) {
    await test.step(name, async () => {
      await page.goto(address);
      if (name === '手记正文') await page.getByRole('button', { name: '新建手记' }).tap();
      const field = page.getByRole('textbox', { name });
      await field.tap();
      await spell('di yi ju');
      await choose('第一句。');
      await control.fault({ on, status: 422, delayMs: 2500 });
      await page.getByRole('button', { name: button, exact: true }).tap();
      await expect(field).toHaveValue('');
      // After sending, the field is where the button was, and the app ignores the second tap of a double tap there.
      // Wait until it accepts taps again.
      await expect(page.getByTestId('second-tap-guard')).toHaveCount(0);

      await field.tap();
      await spell("jin't");
      const bringBack = page.getByRole('link', { name: '放回输入框' });
      await expect(bringBack).toBeVisible();
      await spell("jin'tian");
      await expect(field).toHaveValue("jin'tian");
      await choose('今天晚上');
      await expect(field).toHaveValue('今天晚上');
      await bringBack.tap();
      await expect(field).toHaveValue('第一句。');
      await expect(page.getByText('今天晚上')).toBeVisible();
    });
  }
});

test('a field keeps the focus while its page scrolls to the typed line', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 480 });
  await signIn(page, 'lin');
  await page.goto('/contents/notes');
  await page.getByRole('button', { name: '新建手记' }).tap();
  const field = page.getByRole('textbox', { name: '手记正文' });
  await field.tap();
  const lines = '又一行\n'.repeat(9);
  await page.keyboard.type(lines, { delay: 50 });
  await expect(field).toHaveValue(lines);
});

test('the field for the ID and the search work with an input method', async ({ page }) => {
  await signIn(page, 'ming');
  const { spell, choose } = await inputMethod(page);
  await page.goto('/messages');
  const id = page.getByRole('textbox', { name: '唯一 ID' });
  await id.fill('Xiao_2026');
  for (let step = 0; step < 5; step += 1) await id.press('ArrowLeft');
  for (const text of ['M', 'Mi', 'Min', 'Ming']) await spell(text);
  await choose('Ming');
  await expect(id).toHaveValue('XiaoMing_2026');
  await page.getByRole('button', { name: '保存唯一 ID' }).tap();
  await expect(id).toHaveCount(0);
  await page.goto('/me/profile');
  await expect(id).toHaveValue('xiaoming_2026');

  await page.goto('/contents/wiki');
  const search = page.getByRole('textbox', { name: '搜索知识库' });
  await search.tap();
  for (const text of ['p', 'pa', 'pao']) await spell(text);
  await choose('泡茶');
  await expect(search).toHaveValue('泡茶');
  await expect(page.getByRole('button', { name: '泡茶的次序，概念' })).toBeVisible();
});
