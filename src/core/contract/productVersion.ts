export interface ProductVersion {
  versionDate: string;
  gitCommit: string;
  shortCommit: string;
  releaseId: string;
  label: string;
}

/** Japan has no daylight saving time. */
const dateInTokyo = (now: number) =>
  new Date(now + 9 * 3_600_000).toISOString().slice(0, 10).replaceAll('-', '.');

/**
 * Returns the version that the app displays. A production build needs all three environment variables; other builds
 * have defaults.
 */
export function resolveProductVersion(
  environment: Readonly<Record<string, string | undefined>>,
  profile = 'development',
  now = Date.now(),
): ProductVersion {
  const read = (name: string, pattern: RegExp, fallback: string) => {
    const value = environment[name];
    if (value && !pattern.test(value)) throw new Error(`Invalid ${name}`);
    if (!value && profile === 'production') throw new Error(`Missing required environment variable: ${name}`);
    return value || fallback;
  };
  const versionDate = read('PRODUCT_VERSION_DATE', /^\d{4}\.\d{2}\.\d{2}$/, dateInTokyo(now));
  const gitCommit = read('PRODUCT_GIT_COMMIT', /^[0-9a-f]{40}$/, '0'.repeat(40));
  const releaseId = read('PRODUCT_RELEASE_ID', /^[A-Za-z0-9][A-Za-z0-9._-]{5,79}$/, 'local-development');
  const shortCommit = gitCommit.slice(0, 7);
  return { versionDate, gitCommit, shortCommit, releaseId, label: `版本 ${versionDate} · ${shortCommit}` };
}
