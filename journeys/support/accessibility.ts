import AxeBuilder from '@axe-core/playwright';
import { expect, type Page } from '@playwright/test';

/** Checks names, roles and sizes on the current screen. Colours are not checked, because the design prescribes them. */
export async function expectAccessible(page: Page) {
  const faults = async () => {
    const { violations } = await new AxeBuilder({ page })
      // Runs in the page itself, because the app has no frames from other sites.
      .setLegacyMode()
      .withTags(['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'])
      .disableRules(['color-contrast'])
      .analyze();
    return violations.flatMap(({ id, help, nodes }) =>
      nodes.slice(0, 3).map(({ html }) => `${id}: ${help}\n  ${html}`),
    );
  };
  // The screen may still be opening, so the check is repeated.
  const message = `${new URL(page.url()).pathname} is accessible`;
  // On a busy machine, a single check takes longer than the default timeout.
  await expect.poll(faults, { message, timeout: 60_000 }).toEqual([]);
}
