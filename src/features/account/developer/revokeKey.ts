import { callServer } from '@/core/callServer';
import { isNotFound } from '@/core/operations';
import { refetchUserRecords } from '@/core/userRecords';
import { describeUnsentError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';

export async function revokeKey(userId: string, keyId: string): Promise<void> {
  try {
    await callServer('revokeMyApiKey', { params: { keyId } });
  } catch (error) {
    // If the key no longer exists, it has already been revoked, for example on another device.
    if (!isNotFound(error)) showToast(describeUnsentError(error) ?? '吊销结果待确认，正在重新读取列表');
  }
  await refetchUserRecords(userId, 'listMyApiKeys');
}
