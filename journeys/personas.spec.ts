import type { Page } from '@playwright/test';
import type { AiConversation } from '@/core/contract/records/assistant';
import { SAMPLE_USERS } from '../local-backend/accounts';
import { expect, test } from './app';
import { expectAccessible } from './support/accessibility';
import { signIn } from './support/signIn';

const on = (page: Page) => ({
  fill: (name: string, text: string) => page.getByRole('textbox', { name, exact: true }).fill(text),
  tap: (name: string | RegExp) => page.getByRole('button', { name, exact: true }).tap(),
  sees: (text: string | RegExp) => expect(page.getByText(text).filter({ visible: true })).toBeVisible(),
});

/** Names of the assistants with which 林间 has conversations. */
async function partners(url: string): Promise<string[]> {
  const login = await fetch(`${url}/api/v1/auth/login`, {
    method: 'POST',
    body: JSON.stringify(SAMPLE_USERS.lin),
  });
  const { accessToken } = await login.json();
  const headers = { Authorization: `Bearer ${accessToken}` };
  const { items } = await (await fetch(`${url}/api/v1/conversations`, { headers })).json();
  return items.map(({ persona }: AiConversation) => persona?.name);
}

test('an assistant is created, edited and made the default, and lost responses cause no duplicates', async ({
  backend,
  control,
  page,
}) => {
  const { fill, sees, tap } = on(page);
  await control.setFlags({ ai_features: true, persona_text_authoring: true });
  await signIn(page, 'lin');
  await page.goto('/messages/personas');
  await sees('Vello 电子书助理');
  await expectAccessible(page);

  await tap('新建助理');
  await fill('助理名字', '看云的人');
  await fill('系统提示词', '先说今天的云。再问我看见了什么。');
  await control.expireAccessTokens();
  await tap('让 AI 提炼一句话说明');
  await tap('采用这条说明');
  await expectAccessible(page);
  await tap('返回');
  await tap('新建助理');
  await control.fault({ on: 'createPersona', drop: 'response' });
  await control.fault({ on: 'listPersonas', status: 500 });
  await tap('保存');
  await sees(/保存结果不确定/);
  await tap('保存');
  await tap('看云的人，先说今天的云');

  await tap('编辑助理');
  await fill('一句话说明', '一二三四五六七八九十一二三四五六七八九十一');
  await tap('保存');
  await sees('内容不符合要求，请检查一句话说明长度');
  await fill('一句话说明', '下雨天也来。');
  await tap('保存');
  await tap('看云的人，下雨天也来。');

  await tap('设为默认助理');
  await sees('当前默认助理');
  await expectAccessible(page);

  await control.fault({ on: 'createConversation', drop: 'response' });
  await tap('和看云的人开始对话');
  await sees(/创建结果不确定/);
  await tap('和看云的人开始对话');
  await expect(page).toHaveURL(/\/chat\/[\w-]+$/);
  await sees('开始和助理对话');
  await sees('下雨天也来。');
  expect((await partners(backend.url)).filter((name) => name === '看云的人')).toHaveLength(1);
  await page.goBack();
  await expect(page.getByRole('button', { name: '看云的人，下雨天也来。，默认助理' })).toBeVisible();
});

test('assistants that are switched off offer no actions and send no requests', async ({ control, page }) => {
  const { sees, tap } = on(page);
  await signIn(page, 'lin');
  for (const address of ['/messages/personas', '/messages/personas/new']) {
    await page.goto(address);
    await sees('功能不可用');
  }
  expect((await control.requests()).filter(({ target }) => target === 'listPersonas')).toEqual([]);

  await control.setFlags({ ai_features: true });
  await page.goto('/messages/personas/new');
  await sees('此链接暂不支持在 App 内打开');
  await page.goto('/messages/personas');
  await tap(/^夜读/);
  await sees('和夜读开始对话');
  await expect(page.getByRole('button', { name: /^(新建|编辑)助理$/ })).toHaveCount(0);
});
