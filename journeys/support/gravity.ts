import type { Page } from '@playwright/test';

/** The direction of gravity in m/s², along the axes of the phone. */
const DOWN = {
  upright: { x: 0, y: -9.8, z: 0 },
  'top to the left': { x: -9.8, y: 0, z: 0 },
  'top to the right': { x: 9.8, y: 0, z: 0 },
  flat: { x: 0, y: 0, z: -9.8 },
};

const TURN_MS = 400;

/** Simulates the browser's gravity sensor. Call it before the page uses the sensor. */
export async function createGravity(page: Page) {
  const session = await page.context().newCDPSession(page);
  const type = 'gravity';
  await session.send('Emulation.setSensorOverrideEnabled', {
    enabled: true,
    type,
    metadata: { available: true },
  });
  const rotate = async (position: keyof typeof DOWN) => {
    // A user does not rotate the phone faster than the app reads the sensor.
    await page.waitForTimeout(TURN_MS);
    await session.send('Emulation.setSensorOverrideReadings', { type, reading: { xyz: DOWN[position] } });
  };
  await rotate('upright');
  return { rotate };
}
