import { type ScreenId, screenRoute } from '@/core/navigation';
import { isApiError } from '@/core/operations';
import { returnTo } from '@/shell/returnTo';
import { requestLogin } from '@/shell/session/requestLogin';
import type { ErrorTexts, StateAction } from '@/ui/state';

const SIGN_IN_HINT = '登录后即可继续阅读。';

/** Error messages for the lists and pages of the contents tab. Other errors get the usual ones. */
export function contentFailure(error: unknown): ErrorTexts {
  if (!isApiError(error)) return {};
  if (error.status === 401) {
    return { hint: SIGN_IN_HINT, action: { label: '登录', onPress: () => requestLogin(SIGN_IN_HINT) } };
  }
  return error.status === 503 ? { title: '目录暂不可用', hint: '上游暂时没有可用快照。' } : {};
}

/** A button that returns to a list, for a page whose text cannot be loaded. */
export const backToList = (
  screenId: Extract<ScreenId, `CONTENTS_${string}`>,
  label = '返回内容',
): StateAction => ({
  label,
  onPress: () => returnTo(screenRoute(screenId)),
});

/**
 * The error messages for a page with a single text. `action` is the button below the message, unless the user has to
 * sign in.
 */
export const textFailure =
  (action: StateAction) =>
  (error: unknown): ErrorTexts => ({ action, ...contentFailure(error) });
