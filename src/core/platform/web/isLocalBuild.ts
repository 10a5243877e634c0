import { readManifest } from '../manifest';

/** Only the local backend accepts the identity tokens and push tokens that the browser creates. */
export function isLocalBuild(): boolean {
  const build = readManifest().extra?.build as { environment?: unknown } | undefined;
  return build?.environment === 'local';
}
