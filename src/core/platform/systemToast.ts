import { ToastAndroid } from 'react-native';

export function showSystemToast(text: string, duration: 'short' | 'long'): void {
  ToastAndroid.show(text, duration === 'long' ? ToastAndroid.LONG : ToastAndroid.SHORT);
}
