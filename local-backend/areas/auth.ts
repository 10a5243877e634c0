/*
 * Handles an account's way from registration through email verification to signing in, refreshing,
 * signing out and resetting the password. `register` stores an unverified account and returns no
 * tokens; `verifyEmail` marks it verified and grants the first credits; only then does `login` let
 * it in through `openSession`. The handlers share the accounts, sessions, password checks and
 * emailed tokens kept in `state`. Addresses go through `normalizeEmail` before they are compared
 * or stored, and a lookup that skips this can miss an account.
 */
import { REFERRAL_SIGNUP_REWARD_CREDITS, SIGNUP_BONUS_CREDITS } from '@/core/contract/account';
import type { AuthTokens } from '@/core/contract/records/auth';
import {
  type Account,
  checkUniqueId,
  createAccount,
  findAccount,
  isProfileComplete,
  normalizeEmail,
  SAMPLE_USERS,
} from '../accounts';
import { defineArea } from '../area';
import { grant } from '../credits';
import { hashPassword } from '../passwords';
import { HttpProblem, invalid } from '../problems';
import type { State } from '../state';

/** The user that most tests sign in. */
export const SAMPLE_ACCOUNT = SAMPLE_USERS.lin;

const FREE_MONTHLY_CREDITS = 300;

/** Why a unique ID cannot be used. The app shows `reason` to the user. */
export const UNIQUE_ID_PROBLEMS = {
  INVALID: { status: 422, reason: '需要 7–30 位字母、数字或下划线，首尾不能是下划线' },
  RESERVED: { status: 422, reason: '这个 ID 不开放使用' },
  TAKEN: { status: 409, reason: '已被占用' },
};

/**
 * The part of an account that accompanies the tokens. Signing in and refreshing both use it, so
 * the two responses have the same shape.
 */
const userOf = (account: Account) => ({
  id: account.id,
  email: account.email,
  emailVerified: account.emailVerified,
  messagingProfileComplete: isProfileComplete(account),
});

/** Signs the user in. The caller has checked the password or the provider's token. */
export function openSession({ deletions, sessions }: State, account: Account, now: number): AuthTokens {
  // Blocks sign-in only while the deletion is being processed. A deletion that is active in
  // another status still lets the user in.
  if (deletions.findActive(account.id)?.status === 'processing') {
    throw new HttpProblem(409, 'ACCOUNT_DELETION_IN_PROGRESS', 'the account is being deleted');
  }
  return { ...sessions.open(account.id, now), user: userOf(account) };
}

const SHORT_PASSWORD = { password: '密码至少需要 8 个字符' };
/**
 * Narrows the unknown value from the request body to a string, so a missing or numeric password
 * counts as too short instead of throwing. Exactly 8 characters pass.
 */
const isLongEnough = (password: unknown): password is string =>
  typeof password === 'string' && password.length >= 8;

export const authArea = defineArea({
  handlers: {
    login({ body, state, now }) {
      const email = normalizeEmail(body.email);
      const account = findAccount(state.accounts, (each) => each.email === email);
      // The password check comes first in the condition, so it also runs for an unknown address,
      // with an undefined hash. Both cases then give the same error. Testing `!account` first
      // would skip the check.
      if (!state.passwords.isCorrect(email, account?.passwordHash, body.password, now) || !account) {
        throw new HttpProblem(401, 'INVALID_CREDENTIALS', 'wrong address or password');
      }
      // Comes after the password check, so this status is shown only to someone who knows the
      // password.
      if (!account.emailVerified) throw new HttpProblem(403, 'EMAIL_NOT_VERIFIED');
      return openSession(state, account, now);
    },

    refreshToken({ body, state, now }) {
      const refreshed = state.sessions.refresh(String(body.refreshToken), now);
      // A refresh can succeed for an account that has since been removed, so the account is looked
      // up again. Either failure asks the user to sign in.
      const account = refreshed && state.accounts.get(refreshed.accountId);
      if (!account) throw new HttpProblem(401, 'REFRESH_INVALID', 'sign in again');
      return { ...refreshed.tokens, user: userOf(account) };
    },

    logout({ state, sessionId }) {
      state.sessions.close(sessionId);
    },

    getRegisterUniqueIdAvailability({ query, state }) {
      const { uniqueId, problem } = checkUniqueId(state.accounts, query.get('value'));
      return {
        available: !problem,
        normalizedUniqueId: uniqueId,
        reason: problem ? UNIQUE_ID_PROBLEMS[problem].reason : undefined,
      };
    },

    register({ body, state, now }) {
      const { accounts, accountEmails } = state;
      const email = normalizeEmail(body.email);
      const { password } = body;
      const { uniqueId, problem } = checkUniqueId(accounts, body.uniqueId);
      // Codes are compared in upper case. A missing code becomes an empty string, which the checks
      // below treat as no referral.
      const code = String(body.referralCode ?? '').toUpperCase();
      const referrer = findAccount(accounts, ({ referralCode }) => referralCode === code);
      const isEmail = /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email);
      // A bad address or password reports all form problems together, including those of the ID
      // and the referral code. If only those two are wrong, the checks below answer with their own
      // codes: a taken ID gives 409 and `REGISTER_UNIQUE_ID_TAKEN`.
      if (!isEmail || !isLongEnough(password)) {
        throw invalid({
          ...(!isEmail && { email: '邮箱格式不正确' }),
          ...(!isLongEnough(password) && SHORT_PASSWORD),
          ...(problem && { uniqueId: UNIQUE_ID_PROBLEMS[problem].reason }),
          ...(code && !referrer && { referralCode: '没有这个推荐码' }),
        });
      }
      if (findAccount(accounts, (account) => account.email === email))
        throw new HttpProblem(409, 'EMAIL_TAKEN');
      if (problem) throw new HttpProblem(UNIQUE_ID_PROBLEMS[problem].status, `REGISTER_UNIQUE_ID_${problem}`);
      if (code && !referrer) throw new HttpProblem(422, 'REFERRAL_INVALID');

      // Keeps the referrer's ID but grants nothing yet. The credits for both sides wait until the
      // address is verified.
      const account = createAccount(
        { email, passwordHash: hashPassword(password), profile: { uniqueId }, referredBy: referrer?.id },
        now,
      );
      accounts.set(account.id, account);
      return { verificationEmailSent: accountEmails.send('verify', account, now) };
    },

    verifyEmail({ body, state, now }) {
      const token = state.accountEmails.read('verify', body.token, now);
      const account = token && state.accounts.get(token.accountId);
      if (!account) throw new HttpProblem(400, 'TOKEN_INVALID');
      // A token that is known but no longer valid is a normal result, unlike an unknown one, which
      // gives 400.
      if (!token.isValid) return { verified: false };
      const isFirstTime = !account.emailVerified;
      // The grants depend on this change of state, so opening a valid link again reports success
      // without paying the user or the referrer twice.
      if (isFirstTime) {
        account.emailVerified = true;
        const { credits, referredBy } = account;
        const monthly = { type: 'free_monthly_grant', description: '每月免费额度' };
        const bonus = { type: 'signup_bonus', description: '注册奖励' };
        grant(credits, 'free', FREE_MONTHLY_CREDITS, monthly, now);
        grant(credits, 'reward', SIGNUP_BONUS_CREDITS, bonus, now);
        // The referrer is optional and may be gone by now; the new user's own grants do not depend
        // on it.
        const referrer = referredBy && state.accounts.get(referredBy);
        const thanks = { type: 'referral_reward', description: '好友完成注册' };
        if (referrer) grant(referrer.credits, 'reward', REFERRAL_SIGNUP_REWARD_CREDITS, thanks, now);
      }
      return { verified: true, freeMonthlyGrantGranted: isFirstTime, signupBonusGranted: isFirstTime };
    },

    // This and the next operation respond in the same way for every address: they must not reveal who has an account.
    resendVerification({ body, state, now }) {
      const email = normalizeEmail(body.email);
      const account = findAccount(state.accounts, (each) => each.email === email);
      if (account && !account.emailVerified) state.accountEmails.send('verify', account, now);
    },
    forgotPassword({ body, state, now }) {
      const email = normalizeEmail(body.email);
      const account = findAccount(state.accounts, (each) => each.email === email);
      if (account) state.accountEmails.send('reset', account, now);
    },

    resetPassword({ body, state, now }) {
      const token = state.accountEmails.read('reset', body.token, now);
      // Unlike in `verifyEmail`, an invalid token and an unknown one give the same error.
      const account = token?.isValid && state.accounts.get(token.accountId);
      if (!account) throw new HttpProblem(400, 'TOKEN_INVALID');
      // Checked before the token is invalidated, so the user can try again with a longer password
      // from the same link.
      if (!isLongEnough(body.newPassword)) throw invalid(SHORT_PASSWORD);
      account.passwordHash = hashPassword(body.newPassword);
      // From here the reset takes effect: the link cannot be used twice, the address is unlocked
      // for sign-in, and all sessions end, so devices signed in with the old password have to sign
      // in again.
      state.accountEmails.invalidate(body.token);
      state.passwords.unlock(account.email);
      state.sessions.closeAllOf(account.id);
      // Web sessions are kept on the account itself, apart from `state.sessions`, so they need
      // clearing separately.
      account.webSessions = [];
    },
  },
});
