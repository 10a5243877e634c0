import AxeBuilder from '@axe-core/playwright';
import { expect, type Page } from '@playwright/test';

/** Names, roles and sizes that a blind user needs, on the screen as it stands. The colours are given. */
export async function expectAccessible(page: Page) {
  const faults = async () => {
    const { violations } = await new AxeBuilder({ page })
      // In the page itself: the app has no frames of other sites.
      .setLegacyMode()
      .withTags(['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'])
      .disableRules(['color-contrast'])
      .analyze();
    return violations.flatMap(({ id, help, nodes }) =>
      nodes.slice(0, 3).map(({ html }) => `${id}: ${help}\n  ${html}`),
    );
  };
  // A screen may still be on its way in.
  const message = `${new URL(page.url()).pathname} is accessible`;
  // On a busy machine a single look takes longer than a journey waits for the app.
  await expect.poll(faults, { message, timeout: 60_000 }).toEqual([]);
}
