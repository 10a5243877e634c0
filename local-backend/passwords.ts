import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import { HttpProblem } from './problems';

const ALLOWED_FAILURES = 5;
const LOCK_MS = 15 * 60 * 1000;

export function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return `${salt.toString('base64')}:${scryptSync(password, salt, 32).toString('base64')}`;
}

function matches(password: string, hash: string): boolean {
  const [salt = '', expected = ''] = hash.split(':').map((part) => Buffer.from(part, 'base64'));
  return timingSafeEqual(scryptSync(password, salt, 32), expected as Buffer);
}

/** Checks passwords, and locks an email address for a while after too many wrong ones. */
export function createPasswordCheck() {
  const failures = new Map<string, { count: number; lockedUntil: number }>();
  // Unknown addresses take as long and are locked, too: the response must not reveal who has an account.
  const dummyHash = hashPassword(randomBytes(16).toString('base64'));

  return {
    isCorrect(email: string, hash: string | null | undefined, password: unknown, now: number): boolean {
      const { count, lockedUntil } = failures.get(email) ?? { count: 0, lockedUntil: 0 };
      if (lockedUntil > now) {
        throw new HttpProblem(423, 'ACCOUNT_LOCKED', 'too many wrong passwords', {
          retryAfterSeconds: Math.ceil((lockedUntil - now) / 1000),
        });
      }
      const isMatch = matches(String(password), hash ?? dummyHash);
      if (isMatch && hash) {
        failures.delete(email);
        return true;
      }
      const isLast = count + 1 === ALLOWED_FAILURES;
      failures.set(email, { count: isLast ? 0 : count + 1, lockedUntil: isLast ? now + LOCK_MS : 0 });
      return false;
    },
    unlock(email: string): void {
      failures.delete(email);
    },
  };
}
