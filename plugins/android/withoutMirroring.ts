import { AndroidConfig, type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins';

/**
 * On phones in Uyghur, Arabic or Hebrew, Android would mirror all pages, but not the app's gestures: a seek bar would go
 * back when the user drags it forward. All texts of the app are Chinese.
 */
const withoutMirroring: ConfigPlugin = (config) =>
  withAndroidManifest(config, (project) => {
    const { $: attributes } = AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults);
    attributes['android:supportsRtl'] = 'false';
    // Otherwise, the build would fail if the manifest of a library contains another value.
    attributes['tools:replace'] = 'android:supportsRtl';
    return project;
  });

export default withoutMirroring;
