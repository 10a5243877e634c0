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
