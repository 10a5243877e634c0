import { isApiError } from '@/core/operations';
import { AppleAuthenticationFailure } from '@/core/platform/signInPorts';
import type { AuthProviderUiError, ProviderErrorTable } from '../providers/providerUiError';

const FAILED = ['temporarily-unavailable', '暂时无法完成 Apple 验证，请稍后再试。'] as const;
const INVALID_PROOF = ['invalid-proof', 'Apple 凭证校验失败，请重新验证。'] as const;
const UNAVAILABLE = ['temporarily-unavailable', 'Apple 登录服务暂时不可用，请稍后再试。'] as const;

const BY_DEVICE_FAILURE: ProviderErrorTable = {
  cancelled: ['cancelled', '已取消 Apple 验证。'],
  'platform-unavailable': [
    'platform-unavailable',
    'Android 不支持「通过 Apple 登录」，请在 iPhone 上完成此操作。',
  ],
  unavailable: ['temporarily-unavailable', '这台设备暂时无法使用 Apple 登录。'],
  'credential-incomplete': ['invalid-proof', 'Apple 未返回完整凭证，请重新尝试。'],
};

const BY_CODE: ProviderErrorTable = {
  APPLE_ACCOUNT_LINK_REQUIRED: [
    'link-required',
    '这个邮箱已有账号。请先用原方式登录，再打开「设置 → 偏好设置 → 账号安全」连接 Apple。',
  ],
  APPLE_IDENTITY_CONFLICT: ['identity-conflict', '这个 Apple 登录已连接到其它账号，不能重复连接。'],
  AUTH_IDENTITY_NOT_FOUND: ['identity-missing', 'Apple 登录已不在这个账号里，请刷新后重试。'],
  APPLE_IDEMPOTENCY_CONFLICT: ['idempotency-conflict', '本次 Apple 操作的内容已经变化，请重新发起。'],
  AUTHENTICATION_METHOD_REQUIRED: ['final-method', 'Apple 是最后一种登录方式。请先连接其它方式。'],
  APPLE_EMAIL_REQUIRED: [
    'email-required',
    'Apple 未提供创建账号所需的已验证邮箱，请检查 Apple ID 设置后重试。',
  ],
  APPLE_CREDENTIAL_INVALID: INVALID_PROOF,
};

const BY_STATUS: ProviderErrorTable = {
  401: ['unauthenticated', '登录状态或 Apple 凭证已失效，请重新验证。'],
  403: ['forbidden', '当前账号不能完成这项 Apple 操作。'],
  409: ['conflict', '登录方式状态已经变化，请刷新后重试。'],
  422: INVALID_PROOF,
  429: ['rate-limited', '操作太频繁，请稍后再试。'],
  502: UNAVAILABLE,
  503: UNAVAILABLE,
};

/** Returns the message for anything that an Apple sign-in step can throw. */
export function toAppleAuthUiError(error: unknown): AuthProviderUiError {
  if (error instanceof AppleAuthenticationFailure) {
    const [kind, message] = BY_DEVICE_FAILURE[error.kind] ?? FAILED;
    return { kind, message, requestId: null, retryAfterMs: null };
  }
  if (!isApiError(error)) {
    const message = 'Apple 登录未完成，请检查网络后重试。';
    return { kind: 'unknown', message, requestId: null, retryAfterMs: null };
  }
  const { requestId, retryAfterMs } = error;
  const [kind, message] = BY_CODE[error.code] ??
    BY_STATUS[error.status] ?? ['unknown', 'Apple 登录未完成，请稍后再试。'];
  return { kind, message, requestId, retryAfterMs };
}
