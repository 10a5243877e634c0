import { AndroidConfig } from 'expo/config-plugins';

/**
 * Expo's template makes releases smaller, and renames their classes. But Expo's packages derive the codes of errors from
 * these names, so the app would not recognise that a phone has lost an encryption key, and would never start again.
 * Development builds would not show it.
 */
export default AndroidConfig.BuildProperties.createBuildGradlePropsConfigPlugin(
  [{ propName: 'android.enableMinifyInReleaseBuilds', propValueGetter: () => 'false' }],
  'withClassNamesKept',
);
