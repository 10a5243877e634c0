import type { Page } from '@playwright/test';

/** Where down is, in m/s² along the phone's own axes. */
const DOWN = {
  upright: { x: 0, y: -9.8, z: 0 },
  'top to the left': { x: -9.8, y: 0, z: 0 },
  'top to the right': { x: 9.8, y: 0, z: 0 },
  flat: { x: 0, y: 0, z: -9.8 },
};

const TURN_MS = 400;

/**
 * Gives the browser a gravity sensor, and a hand that holds the phone. It has to be there before the page
 * looks for it.
 */
export async function createGravity(page: Page) {
  const session = await page.context().newCDPSession(page);
  const type = 'gravity';
  await session.send('Emulation.setSensorOverrideEnabled', {
    enabled: true,
    type,
    metadata: { available: true },
  });
  const hold = async (way: keyof typeof DOWN) => {
    // Nobody turns a phone faster than the app looks at its sensor.
    await page.waitForTimeout(TURN_MS);
    await session.send('Emulation.setSensorOverrideReadings', { type, reading: { xyz: DOWN[way] } });
  };
  await hold('upright');
  return { hold };
}
