import { expect, type Locator } from '@playwright/test';

/** Presses a button that has come where the last press was. The app takes no second quick tap for an answer. */
export const pressOnPurpose = (button: Locator) =>
  expect(async () => {
    if (await button.isVisible()) await button.click();
    await expect(button).toHaveCount(0, { timeout: 1000 });
  }).toPass();
