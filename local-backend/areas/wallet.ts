/*
 * Reports the credits of an account, its ledger page by page and its referrals, and redeems reward
 * tokens. Redeeming is the only operation here that changes something: it marks the token as used
 * and then adds the credits through grant. The tokens belong to the state and not to an account,
 * so a token that one account has redeemed is used up for the others as well.
 */
import { REFERRAL_SIGNUP_REWARD_CREDITS } from '@/core/contract/account';
import { defineArea, defineState } from '../area';
import { balanceOf, grant } from '../credits';
import { HttpProblem, invalid } from '../problems';

const MONTHLY_ALLOWANCE = { free: 300, subscription: 1000 };
const MAX_PAGE = 100;

interface RewardToken {
  credits: number;
  /** The user receives the credits, but the response is an error. */
  isResponseLost?: boolean;
  isUsed?: boolean;
}

const rewardTokens = defineState(
  () =>
    new Map<string, RewardToken>([
      ['QUIET-MORNING', { credits: 200 }],
      ['QUIET-EVENING', { credits: 200, isUsed: true }],
      ['QUIET-NIGHT', { credits: 200, isResponseLost: true }],
    ]),
);

export const walletArea = defineArea({
  state: rewardTokens,
  handlers: {
    getCreditBalance: ({ account: { credits } }) => ({
      balance: balanceOf(credits),
      freeBalance: credits.free,
      freeCycleAllowance: MONTHLY_ALLOWANCE.free,
      subscriptionBalance: credits.subscription,
      subscriptionCycleAllowance: credits.subscription > 0 ? MONTHLY_ALLOWANCE.subscription : null,
      rewardBalance: credits.reward,
    }),

    /** Each page starts with the last entry of the previous one. The app has to drop the duplicate. */
    listCreditTransactions({ account: { credits }, query }) {
      const limit = Number(query.get('limit') ?? 20);
      // The negated form also refuses NaN, which a limit such as abc becomes. The minimum is 2
      // because each page repeats one entry: with 1, the cursor would never move on.
      if (!(limit >= 2 && limit <= MAX_PAGE)) throw invalid({ limit: `2 to ${MAX_PAGE}` });
      const cursor = query.get('cursor');
      // An unknown cursor gives -1 and is refused on the next line. No cursor, or an empty one,
      // means the start of the ledger.
      const start = cursor ? credits.ledger.findIndex(({ id }) => id === cursor) : 0;
      if (start < 0) throw invalid({ cursor: 'unknown' });
      const items = credits.ledger.slice(start, start + limit);
      // With 5 entries and a limit of 3, the first page has the indexes 0 to 2 and points to entry
      // 2. The second starts there and ends with entry 4; 2 + 3 is not less than 5, so there is no
      // further cursor.
      const hasMore = start + limit < credits.ledger.length;
      return { items, nextCursor: hasMore ? (items.at(-1)?.id ?? null) : null };
    },

    getReferralSummary({ account, state }) {
      const referred = [...state.accounts.values()].filter(({ referredBy }) => referredBy === account.id);
      // The earned credits are calculated from these accounts at each request and not read from
      // the ledger. Accounts without a verified email address count as registered but earn
      // nothing.
      const verified = referred.filter(({ emailVerified }) => emailVerified);
      return {
        referralCode: account.referralCode,
        registeredCount: referred.length,
        verifiedCount: verified.length,
        paidCount: referred.filter(({ credits }) => credits.subscription > 0).length,
        earnedCredits: verified.length * REFERRAL_SIGNUP_REWARD_CREDITS,
      };
    },

    redeemCreditRewardToken({ account, body, state, now }) {
      // Lower case is accepted, since the keys are in upper case. A missing token becomes the text
      // UNDEFINED, which is no key.
      const token = rewardTokens(state).get(String(body.token).toUpperCase());
      if (!token) throw new HttpProblem(422, 'REWARD_TOKEN_INVALID');
      if (token.isUsed) throw new HttpProblem(409, 'REWARD_TOKEN_EXHAUSTED');
      // Happens before the simulated loss of the response. A second try with QUIET-NIGHT therefore
      // gets a 409, and the credits are granted only once.
      token.isUsed = true;
      const { credits } = token;
      grant(account.credits, 'reward', credits, { type: 'reward_token', description: '兑换奖励' }, now);
      if (token.isResponseLost)
        throw new HttpProblem(503, 'UPSTREAM_ERROR', 'after the credits were granted');
      return { credits };
    },
  },
});
