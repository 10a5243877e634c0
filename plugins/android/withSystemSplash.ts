import { type ConfigPlugin, withMainActivity } from 'expo/config-plugins';
import { addCode } from '../addCode';

/**
 * When the user leaves the app while it starts, the fade-out of `expo-splash-screen` can crash it on Android 12 and 13.
 * Without the fade-out, the system removes the splash screen.
 */
const withSystemSplash: ConfigPlugin = (config) =>
  withMainActivity(config, (project) => {
    const begin = '    SplashScreenManager.registerOnActivity(this)\n';
    const after =
      '    if (android.os.Build.VERSION.SDK_INT in 31..33) splashScreen.clearOnExitAnimationListener()\n';
    return addCode(project, begin, { after });
  });

export default withSystemSplash;
