import { expect, type Page } from '@playwright/test';

/** Signs out in the settings, and returns to the current page. */
export async function signOut(page: Page) {
  const address = page.url();
  await page.goto('/me');
  await page.getByRole('button', { name: '退出登录' }).tap();
  // The user is signed out at once, but leaving the page now would cancel the request to the server.
  const logout = page.waitForResponse((response) => response.url().endsWith('/auth/logout'));
  await page.getByRole('alert').getByRole('button', { name: '退出登录' }).tap();
  await expect(page.getByText('登录后继续')).toBeVisible();
  await logout;
  await page.goto(address);
}
