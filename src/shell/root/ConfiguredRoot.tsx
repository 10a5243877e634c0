import { useState } from 'react';
import { tryGetBuildConfig } from '@/core/config/buildConfig';
import { AppProviders } from './AppProviders';
import { ConfigDiagnosticsScreen } from './ConfigDiagnosticsScreen';

export function ConfiguredRoot() {
  const [config] = useState(tryGetBuildConfig);
  return config.ok ? <AppProviders /> : <ConfigDiagnosticsScreen error={config.error} />;
}
