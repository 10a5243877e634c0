import { services } from '@/core/services';
import { showToast } from '@/ui/toastStore';

/** Nobody is signed in from this moment on; what the server and Google still have to hear follows by itself. */
export async function signOut(): Promise<void> {
  const { session, platform } = services();
  try {
    await session.logout();
    await platform.auth.google.clearState();
  } catch {
    showToast('退出登录时网络异常，本机登录状态已清除');
  }
}
