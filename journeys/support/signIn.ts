import type { Page } from '@playwright/test';
import { SAMPLE_PEOPLE, type SamplePerson } from '../../local-backend/accounts';

/** Signs one of the sample people in, and ends on the first screen of the app. */
export async function signIn(page: Page, who: SamplePerson) {
  const { email, password } = SAMPLE_PEOPLE[who];
  await page.goto('/login');
  await page.getByRole('textbox', { name: '邮箱', exact: true }).fill(email);
  await page.getByRole('textbox', { name: '密码', exact: true }).fill(password);
  await page.getByRole('textbox', { name: '密码', exact: true }).press('Enter');
  await page.waitForURL('/videos');
}
