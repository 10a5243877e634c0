import { setStringAsync } from 'expo-clipboard';
import { runningSystem } from '@/core/platform/runningSystem';
import { showToast } from '@/ui/toastStore';

/** Android shows what was copied by itself from API level 33 on. */
export function systemShowsCopyConfirmation(os: string, version: number | string): boolean {
  const level = typeof version === 'number' ? version : Number.parseInt(version, 10);
  return os === 'android' && Number.isFinite(level) && level >= 33;
}

async function writeClipboard(text: string): Promise<boolean> {
  try {
    return await setStringAsync(text);
  } catch {
    return false;
  }
}

/** The one way to the clipboard. Tells the user how it went; nobody needs to wait for it. */
export function copyText(text: string | null | undefined, confirmation = '已复制'): void {
  if (!text) return;
  void writeClipboard(text).then((written) => {
    if (!written) showToast('复制失败，请重试');
    else if (!systemShowsCopyConfirmation(runningSystem.os, runningSystem.version)) showToast(confirmation);
  });
}
