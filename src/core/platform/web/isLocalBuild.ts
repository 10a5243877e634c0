import { readManifest } from '../manifest';

/** Only the local backend accepts the sign-in proofs and push tokens that the browser makes up. */
export function isLocalBuild(): boolean {
  const build = readManifest().extra?.build as { environment?: unknown } | undefined;
  return build?.environment === 'local';
}
