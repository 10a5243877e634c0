import { type ConfigPlugin, withMainApplication } from 'expo/config-plugins';
import { addCode } from '../addCode';

/**
 * Pauses videos on Android when the headphones are unplugged, as their pause button does. `expo-video` does not react to
 * it, unlike `expo-audio`.
 */
const withPauseWithoutHeadphones: ConfigPlugin = (config) =>
  withMainApplication(config, (project) => {
    const begin = '    loadReactNative(this)\n';
    const receiver = `    registerReceiver(object : android.content.BroadcastReceiver() {
      override fun onReceive(context: android.content.Context, intent: android.content.Intent) {
        val audio = context.getSystemService(android.media.AudioManager::class.java)
        if (!audio.isMusicActive) return
        val pause = android.view.KeyEvent.KEYCODE_MEDIA_PAUSE
        audio.dispatchMediaKeyEvent(android.view.KeyEvent(android.view.KeyEvent.ACTION_DOWN, pause))
        audio.dispatchMediaKeyEvent(android.view.KeyEvent(android.view.KeyEvent.ACTION_UP, pause))
      }
    }, android.content.IntentFilter(android.media.AudioManager.ACTION_AUDIO_BECOMING_NOISY))
`;
    return addCode(project, begin, { before: receiver });
  });

export default withPauseWithoutHeadphones;
