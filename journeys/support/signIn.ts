import type { Page } from '@playwright/test';
import { SAMPLE_USERS, type SampleUser } from '../../local-backend/accounts';

export async function fillSignIn(page: Page, who: SampleUser) {
  const { email, password } = SAMPLE_USERS[who];
  await page.getByRole('textbox', { name: '邮箱', exact: true }).fill(email);
  await page.getByRole('textbox', { name: '密码', exact: true }).fill(password);
  await page.getByRole('textbox', { name: '密码', exact: true }).press('Enter');
}

/** Signs in a sample user, and ends on the first screen of the app. */
export async function signIn(page: Page, who: SampleUser) {
  await page.goto('/login');
  await fillSignIn(page, who);
  await page.waitForURL('/videos');
}
