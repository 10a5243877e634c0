import { useState } from 'react';
import { tryGetBuildConfig } from '@/core/config/buildConfig';
import { AppProviders } from './AppProviders';
import { ConfigDiagnosticsScreen } from './ConfigDiagnosticsScreen';

export function ConfiguredRoot() {
  const [reading] = useState(tryGetBuildConfig);
  return reading.ok ? <AppProviders /> : <ConfigDiagnosticsScreen error={reading.error} />;
}
