import { randomBytes } from 'node:crypto';
import { APP_WEB_ORIGIN } from '@/core/contract/origins';
import type { Account } from './accounts';
import type { Outbox } from './outbox';

const HOUR_MS = 60 * 60 * 1000;

const EMAILS = {
  verify: {
    subject: '验证你的邮箱',
    request: '请打开链接完成邮箱验证',
    path: '/verify-email',
    hours: 24,
  },
  reset: {
    subject: '重置密码',
    request: '请打开链接设置新密码',
    path: '/reset-password',
    hours: 1,
  },
} as const;

type Purpose = keyof typeof EMAILS;

interface Token {
  purpose: Purpose;
  accountId: string;
  expiresAt: number;
}

/** Emails to addresses with this ending cannot be delivered. */
const UNREACHABLE = '@nowhere.example';

/** Emails with a one-time token, which confirms the address. Each email invalidates the token of the previous one. */
export function createAccountEmails(outbox: Outbox) {
  const tokens = new Map<string, Token>();

  return {
    /** Returns false when the email cannot be delivered. */
    send(purpose: Purpose, { id: accountId, email }: Account, now: number): boolean {
      if (email.endsWith(UNREACHABLE)) return false;
      for (const token of tokens.values()) {
        if (token.purpose === purpose && token.accountId === accountId) token.expiresAt = 0;
      }
      const { subject, request, path, hours } = EMAILS[purpose];
      const token = randomBytes(24).toString('base64url');
      tokens.set(token, { purpose, accountId, expiresAt: now + hours * HOUR_MS });
      const text = `${request}（${hours} 小时内有效）：
${APP_WEB_ORIGIN}${path}?token=${token}

或在 App 里粘贴一次性凭证：
${token}`;
      outbox.send({ to: email, subject, text }, now);
      return true;
    },

    /** Returns the account of the token, and whether the token is still valid. Null for an unknown token. */
    read(purpose: Purpose, token: unknown, now: number): { accountId: string; isValid: boolean } | null {
      const stored = tokens.get(String(token));
      if (stored?.purpose !== purpose) return null;
      return { accountId: stored.accountId, isValid: stored.expiresAt > now };
    },
    invalidate(token: string): void {
      tokens.delete(token);
    },
  };
}
