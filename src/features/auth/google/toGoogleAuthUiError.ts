import { isApiError } from '@/core/operations';
import { GoogleAuthenticationFailure } from '@/core/platform/signInPorts';
import type { AuthProviderUiError, ProviderErrorTable } from '../providers/providerUiError';

const INVALID_PROOF = ['invalid-proof', 'Google 凭证校验失败，请重新验证。'] as const;
const UNAVAILABLE = ['unavailable', 'Google 登录服务暂时不可用，请稍后再试。'] as const;

const BY_DEVICE_FAILURE: ProviderErrorTable = {
  cancelled: ['cancelled', '已取消 Google 验证。'],
  'credential-incomplete': ['invalid-proof', 'Google 未返回完整凭证，请重新尝试。'],
  'no-credential': ['unavailable', '这台设备上没有可用的 Google 账号。'],
  timeout: ['unavailable', 'Google 验证等待超时，请重新尝试。'],
};

const BY_CODE: ProviderErrorTable = {
  GOOGLE_ACCOUNT_LINK_REQUIRED: [
    'link-required',
    '这个邮箱已有账号。请先用原方式登录，再打开「设置 → 偏好设置 → 账号安全」连接 Google。',
  ],
  GOOGLE_IDENTITY_CONFLICT: ['identity-conflict', '这个 Google 登录已连接到其它账号。'],
  AUTH_IDENTITY_NOT_FOUND: ['identity-missing', '这个 Google 登录已不在这个账号里，请刷新后重试。'],
  GOOGLE_CREDENTIAL_INVALID: INVALID_PROOF,
};

const BY_STATUS: ProviderErrorTable = {
  401: INVALID_PROOF,
  422: INVALID_PROOF,
  429: ['rate-limited', '操作太频繁，请稍后再试。'],
  502: UNAVAILABLE,
  503: UNAVAILABLE,
};

/** Returns the message for anything that a Google sign-in step can throw. */
export function toGoogleAuthUiError(error: unknown): AuthProviderUiError {
  if (error instanceof GoogleAuthenticationFailure) {
    const [kind, message] = BY_DEVICE_FAILURE[error.kind] ?? [
      'unavailable',
      '这台设备暂时无法使用 Google 登录。',
    ];
    return { kind, message, requestId: null };
  }
  const known =
    isApiError(error) &&
    (BY_CODE[error.code] ??
      BY_STATUS[error.status] ??
      (error.code === 'GOOGLE_AUTH_UNAVAILABLE' ? UNAVAILABLE : undefined));
  if (!known) return { kind: 'unknown', message: 'Google 登录未完成，请检查网络后重试。', requestId: null };
  const [kind, message] = known;
  return { kind, message, requestId: error.requestId };
}
