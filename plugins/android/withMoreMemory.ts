import { AndroidConfig, type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins';

/**
 * While a file is uploaded, it is in memory twice. Some phones allow an app only 128 MB, so two large files would end it,
 * and again after each start, because their uploads continue. With this setting, they usually allow 256 MB or more.
 */
const withMoreMemory: ConfigPlugin = (config) =>
  withAndroidManifest(config, (project) => {
    AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults).$['android:largeHeap'] = 'true';
    return project;
  });

export default withMoreMemory;
