import { AndroidConfig } from 'expo/config-plugins';

/** Allows 50 MB of storage on Android. The library's default limit is 6 MB. */
export default AndroidConfig.BuildProperties.createBuildGradlePropsConfigPlugin(
  [{ propName: 'AsyncStorage_db_size_in_MB', propValueGetter: () => '50' }],
  'withLargerStorage',
);
