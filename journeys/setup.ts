import { execFileSync } from 'node:child_process';
import { resolve } from 'node:path';

/** Builds the app again if something has changed. */
export function build(...options: string[]): void {
  execFileSync(process.execPath, [resolve(__dirname, '../scripts/build.mjs'), ...options], {
    stdio: 'inherit',
  });
}

/** Runs before the journeys, so that they always test the current code. */
export default () => build();
