import { Linking } from 'react-native';
import { ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { showToast } from '@/ui/toastStore';

export const HOW_TO_USE_URL = `${ROOT_WEB_ORIGIN}/how-to-use/#complete-guide`;

export function openHowToUseGuide(): void {
  Linking.openURL(HOW_TO_USE_URL).catch(() => showToast('使用指南打开失败，请重试'));
}
