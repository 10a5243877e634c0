// The licences of many packages require that the app contains their notices. `metro.config.js` calls this script to
// write the notices of each build into a file that is part of the app.
const { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } = require('node:fs');
const { dirname, join } = require('node:path');

/** Each platform has its own file: the builds contain different packages, and may run at the same time. */
const noticesFor = (platform) => join(__dirname, '../build', platform, 'notices.txt');
const NOTICE = /^(licen[cs]e|copying|notice)(\.(md|txt))?$/i;

/** Metro needs the files to exist before it knows which packages the build contains. */
function prepareNotices() {
  for (const file of ['android', 'ios', 'web'].map(noticesFor)) {
    mkdirSync(dirname(file), { recursive: true });
    if (!existsSync(file)) writeFileSync(file, '');
  }
}

/** The Android libraries of the build and their licences. `release.gradle` lists them before Metro runs. */
function librariesOf(platform) {
  const list = join(dirname(noticesFor(platform)), 'libraries.tsv');
  return existsSync(list) ? readFileSync(list, 'utf8').split('\n').filter(Boolean) : [];
}

/**
 * Writes the notices of all packages to which these modules belong, and the licences of the native libraries. Packages
 * with the same notice share a section.
 */
function writeNotices(platform, modules) {
  const folders = modules.map((path) => path.match(/^.*[\\/]node_modules[\\/](@[^\\/]+[\\/])?[^\\/]+/)?.[0]);
  const packages = new Map();
  for (const folder of new Set(folders.filter(Boolean))) {
    const { name, license, author } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
    const files = readdirSync(folder).filter((file) => NOTICE.test(file));
    const texts = files.map((file) => readFileSync(join(folder, file), 'utf8').trim());
    const notice = texts.join('\n\n') || `${license}, ${author?.name ?? author ?? name}`;
    packages.set(notice, [...(packages.get(notice) ?? []), name].sort());
  }
  for (const library of librariesOf(platform)) {
    const [name, licence] = library.split('\t');
    packages.set(licence, [...(packages.get(licence) ?? []), name]);
  }
  const sections = [...packages].map(([notice, names]) => `${names.join(', ')}\n\n${notice}\n`);
  writeFileSync(noticesFor(platform), sections.sort().join(`\n${'-'.repeat(80)}\n\n`));
}

module.exports = { noticesFor, prepareNotices, writeNotices };
