// node scripts/install-browser.mjs: installs what the journeys need and is missing: a browser, and a font for Chinese.
import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { findBrowser } from './browser.mjs';
import { root } from './prepare.mjs';

const hasFont = () =>
  process.platform !== 'linux' || spawnSync('fc-list', [':lang=zh-cn']).stdout?.length > 0;

const run = (command, ...args) =>
  spawnSync(command, args, { env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }, stdio: 'inherit' });

const wanted = { chromium: findBrowser, 'fonts-noto-cjk': hasFont };
const missing = () => Object.keys(wanted).filter((name) => !wanted[name]());

if (missing().length > 0 && process.getuid?.() === 0) {
  run('apt-get', 'update');
  for (const name of missing()) run('apt-get', 'install', '--yes', '--no-install-recommends', name);
}
// The user may not be allowed to install packages, or the system may not have this one.
if (!findBrowser())
  run(
    process.execPath,
    join(root, 'node_modules/playwright-core/cli.js'),
    'install',
    '--no-shell',
    'chromium',
  );

if (missing().length > 0) {
  console.error(`The journeys need these packages of your system: ${missing().join(' ')}`);
  process.exitCode = 1;
}
