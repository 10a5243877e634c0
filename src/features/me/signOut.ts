import { services } from '@/core/services';
import { showToast } from '@/ui/toastStore';

/** The user is signed out on this device at once, even when the server cannot be reached. */
export async function signOut(): Promise<void> {
  if (!(await services().session.logout())) showToast('退出登录时网络异常，本机登录状态已清除');
}
