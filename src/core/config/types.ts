export interface PublicBuildConfig {
  environment: 'local' | 'preview' | 'production';
  /** Scheme and host only. */
  apiOrigin: string;
  contractsVersion: string;
  documentVersion: string;
  buildId: string;
  gitRevision: string;
  updateRuntimeVersion: string;
  appVersion: string;
  profile: 'production' | 'preview' | 'development' | 'fixture';
}

/** Sent with every telemetry record. */
export interface ReleaseContext {
  environment: PublicBuildConfig['environment'];
  appVersion: string;
  buildId: string;
  gitRevision: string;
  contractsVersion: string;
  documentVersion: string;
  updateRuntimeVersion: string;
  platform: string;
  osVersion: string | null;
}
