import { tryGetBuildConfig } from '@/core/config/buildConfig';

/** Only the local backend accepts the sign-in proofs and push tokens that the browser makes up. */
export function isLocalBuild(): boolean {
  const build = tryGetBuildConfig();
  return build.ok && build.config.environment === 'local';
}
