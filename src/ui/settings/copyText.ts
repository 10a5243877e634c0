import { setStringAsync } from 'expo-clipboard';
import { runningSystem } from '@/core/platform/runningSystem';
import { showToast } from '@/ui/toastStore';

/** From API level 33 on, Android itself shows what was copied. */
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

/** Copies a text and shows the result in a toast. */
export function copyText(text: string | null | undefined, confirmation = '已复制'): void {
  if (!text) return;
  void writeClipboard(text).then((written) => {
    if (!written) showToast('复制失败，请重试');
    else if (!systemShowsCopyConfirmation(runningSystem.os, runningSystem.version)) showToast(confirmation);
  });
}
