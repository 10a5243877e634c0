import { type ConfigPlugin, withMainActivity } from 'expo/config-plugins';
import { addCode } from '../addCode';

/**
 * Android 12 to 14 have an old and a new way to colour the clock and the phone's buttons, and ignore the old one once a
 * window has used the new one. React Native colours the clock in the new way, but `expo-navigation-bar` the buttons in the
 * old one, and React Native also reads the old one when it copies the clock's colour to a new sheet. So the buttons would
 * stay white on light pages, and the clock on light sheets. This keeps both ways equal.
 */
const withVisibleSystemBars: ConfigPlugin = (config) =>
  withMainActivity(config, (project) => {
    const after = `    if (Build.VERSION.SDK_INT in 31..34) window.decorView.viewTreeObserver.addOnPreDrawListener {
      // The buttons, also below sheets, which have windows of their own.
      for (view in android.view.inspector.WindowInspector.getGlobalWindowViews()) view.windowInsetsController?.run {
        val dark = android.view.WindowInsetsController.APPEARANCE_LIGHT_NAVIGATION_BARS
        val wanted = view.systemUiVisibility and dark // Both ways use the same value.
        if (systemBarsAppearance and dark != wanted) setSystemBarsAppearance(wanted, dark)
      }
      // The clock, from where new sheets copy it.
      window.decorView.run {
        val old = android.view.View.SYSTEM_UI_FLAG_LIGHT_STATUS_BAR
        val new = android.view.WindowInsetsController.APPEARANCE_LIGHT_STATUS_BARS
        val isDark = (windowInsetsController?.systemBarsAppearance ?: 0) and new != 0
        systemUiVisibility = if (isDark) systemUiVisibility or old else systemUiVisibility and old.inv()
      }
      true
    }
`;
    return addCode(project, '    super.onCreate(null)\n', { after });
  });

export default withVisibleSystemBars;
