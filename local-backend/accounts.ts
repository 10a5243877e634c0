/*
 * Builds the user records that the server keeps in memory, and answers questions about them. New
 * records go through `createAccount`, which supplies the defaults; `createSampleUsers` uses it for
 * a fixed cast whose email addresses in `SAMPLE_USERS` are also how `findSampleUser` finds them
 * again. Lookups scan the whole map with a predicate, so they can match on any field.
 * `checkUniqueId` combines such a scan with the format and reserved-word checks for a requested
 * ID.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { containsProtectedUniqueIdTerm } from '@/core/contract/identity';
import { ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import type { InitialDmAccess } from '@/core/contract/records/messaging';
import type { WebSession } from '@/core/contract/records/security';
import type { ZenPreferences } from '@/core/contract/records/zen';
import { parseCanonicalProfileUrl } from '@/core/navigation/profileUrl';
import { DEFAULT_ZEN_PREFERENCES } from '@/features/zen/preferences';
import { type Credits, createCredits, withHistory } from './credits';
import { hashPassword } from './passwords';
import { notFound } from './problems';
import { mediaUrl } from './staticFiles';

/**
 * One user as the server holds it. Handlers change these objects in place or replace `preferences`
 * and `profile` as a whole, so read both from the account again after an update instead of keeping
 * an older reference.
 */
export interface Account {
  id: string;
  email: string;
  emailVerified: boolean;
  /** Null when the user signs in with Google or Apple only. */
  passwordHash: string | null;
  /** The linked Google and Apple accounts. */
  identities: ProviderIdentity[];
  preferences: Preferences;
  profile: Profile;
  credits: Credits;
  referralCode: string;
  /**
   * The `id` of the referring account, not its referral code.
   */
  referredBy: string | null;
  /** Browsers that were signed in with this user's phone. */
  webSessions: WebSession[];
  createdAt: string;
}

export interface ProviderIdentity {
  provider: 'apple' | 'google';
  subject: string;
  linkedAt: string;
}

/**
 * `updateMyPreferences` accepts a name if it is an own key of this object. `createAccount`
 * therefore has to set each field, even to null; a field without a default would be refused as
 * unknown.
 */
interface Preferences {
  displayName: string | null;
  personalInstructions: string | null;
  preferredLanguage: string | null;
  deepResearchEnabled: boolean;
  /**
   * New accounts share the one `DEFAULT_ZEN_PREFERENCES` object. Replace it with a merged copy,
   * because changing it in place would change it for other users too.
   */
  zenMusic: ZenPreferences;
  readerFont: string | null;
  defaultPersonaSlug: string | null;
}

/** What other users see. The display name is in the preferences. */
interface Profile {
  uniqueId: string | null;
  /**
   * Start of the waiting time before the next change. Stays null when the first ID is chosen.
   */
  uniqueIdChangedAt: string | null;
  about: string | null;
  avatarUrl: string | null;
  publicProfileEnabled: boolean;
  initialDmAccess: InitialDmAccess;
}

/**
 * Needs just the email address. `Partial` is shallow, so the two nested objects are made partial
 * separately; otherwise a caller who sets a display name would have to supply all the other
 * preferences.
 */
type NewAccount = Pick<Account, 'email'> &
  Partial<Omit<Account, 'preferences' | 'profile'>> & {
    preferences?: Partial<Preferences>;
    profile?: Partial<Profile>;
  };

/**
 * `now` is in milliseconds. The given values are spread after the defaults and win, even when a
 * key is present with the value undefined. `preferences` and `profile` are taken out of the
 * parameter first, so that a partial object is merged with its own defaults and does not replace
 * them.
 */
export function createAccount({ preferences, profile, ...account }: NewAccount, now: number): Account {
  return {
    id: randomUUID(),
    emailVerified: false,
    passwordHash: null,
    identities: [],
    credits: createCredits({}, now),
    referralCode: randomBytes(4).toString('hex').toUpperCase(),
    referredBy: null,
    webSessions: [],
    createdAt: new Date(now).toISOString(),
    ...account,
    preferences: {
      displayName: null,
      personalInstructions: null,
      preferredLanguage: null,
      deepResearchEnabled: false,
      zenMusic: DEFAULT_ZEN_PREFERENCES,
      readerFont: null,
      defaultPersonaSlug: null,
      ...preferences,
    },
    profile: {
      uniqueId: null,
      uniqueIdChangedAt: null,
      about: null,
      avatarUrl: null,
      publicProfileEnabled: true,
      initialDmAccess: 'open',
      ...profile,
    },
  };
}

const PASSWORD = 'quillspire-2026';

/** Accounts that exist when the server starts. All have the same password. */
export const SAMPLE_USERS = {
  /** Has a full profile, both providers linked, and two signed-in browsers. */
  lin: { email: 'lin@quillspire.example', password: PASSWORD },
  /** Has not verified the email address. */
  wei: { email: 'wei@quillspire.example', password: PASSWORD },
  /** Requested the deletion of the account three days ago. */
  shen: { email: 'shen@quillspire.example', password: PASSWORD },
  /** Has 150 unread conversations. Google and Apple know the email address, but are not linked. */
  zhou: { email: 'zhou@quillspire.example', password: PASSWORD },
  /** Is banned from commenting. */
  tang: { email: 'tang@quillspire.example', password: PASSWORD },
  /** Has no credits left. */
  su: { email: 'su@quillspire.example', password: PASSWORD },
  /** Has neither a display name nor a unique ID, as after a first sign-in with Google or Apple. */
  chu: { email: 'chu@quillspire.example', password: PASSWORD },
  /** Has a display name, but no unique ID. */
  ming: { email: 'ming@quillspire.example', password: PASSWORD },
} as const;

/**
 * Adding a user to `SAMPLE_USERS` widens this type, and `createSampleUsers` then fails to compile
 * until it builds that user as well.
 */
export type SampleUser = keyof typeof SAMPLE_USERS;

/**
 * Account IDs are random, so they differ at each start. Refer to these users by their `SampleUser`
 * name.
 */
export function createSampleUsers(now: number): Record<SampleUser, Account> {
  // Hashed once; all the sample accounts share the result.
  const passwordHash = hashPassword(PASSWORD);
  // `...account` comes last so that a user can override the shared values, as `wei` does with
  // `emailVerified: false`. The type leaves out the email address, which has to stay the one in
  // `SAMPLE_USERS`.
  const user = (who: SampleUser, account: Omit<NewAccount, 'email'>) =>
    createAccount({ email: SAMPLE_USERS[who].email, emailVerified: true, passwordHash, ...account }, now);
  // Keeps session times relative to the start of the server: `hoursAgo(70)` is two hours short of
  // three days before `now`.
  const hoursAgo = (hours: number) => new Date(now - hours * 3_600_000).toISOString();
  const linkedAt = '2026-01-08T12:30:00.000Z';

  const users = {
    lin: user('lin', {
      identities: [
        { provider: 'google', subject: 'known', linkedAt },
        { provider: 'apple', subject: 'known', linkedAt },
      ],
      preferences: {
        displayName: '林间',
        personalInstructions: '回答请简短一些，多举生活里的例子。',
        preferredLanguage: 'zh-Hans',
        deepResearchEnabled: true,
      },
      profile: {
        uniqueId: 'linjian_reads',
        about: '清晨读书，傍晚散步。',
        avatarUrl: mediaUrl('cover-3.jpg'),
      },
      credits: withHistory(createCredits({ free: 120, subscription: 640, reward: 1100 }, now), 45, now),
      referralCode: 'LINJIAN26',
      webSessions: [
        {
          sessionRef: randomUUID(),
          clientLabel: 'Firefox · Windows',
          approximateLocation: '杭州',
          lastActiveAt: hoursAgo(2),
        },
        {
          sessionRef: randomUUID(),
          clientLabel: null,
          approximateLocation: null,
          lastActiveAt: hoursAgo(70),
        },
      ],
      createdAt: '2026-01-05T03:00:00.000Z',
    }),
    wei: user('wei', { emailVerified: false, profile: { uniqueId: 'weilai_2026' } }),
    shen: user('shen', {
      preferences: { displayName: '沈默' },
      profile: { uniqueId: 'shenmo_quiet' },
      createdAt: '2026-01-12T08:15:00.000Z',
    }),
    zhou: user('zhou', {
      preferences: { displayName: '周游' },
      profile: { uniqueId: 'zhouyou_walks', avatarUrl: mediaUrl('kite.jpg') },
      credits: createCredits({ free: 300, reward: 100 }, now),
      createdAt: '2026-01-20T14:00:00.000Z',
    }),
    tang: user('tang', {
      preferences: { displayName: '唐突' },
      profile: { uniqueId: 'tangtu_says' },
      createdAt: '2026-02-02T09:00:00.000Z',
    }),
    su: user('su', {
      preferences: { displayName: '苏白' },
      profile: { uniqueId: 'subai_drifts' },
      credits: withHistory(createCredits({}, now), 4, now),
      createdAt: '2026-02-02T09:00:00.000Z',
    }),
    chu: user('chu', { createdAt: '2026-02-10T10:00:00.000Z' }),
    ming: user('ming', {
      preferences: { displayName: '小名' },
      createdAt: '2026-02-11T10:00:00.000Z',
    }),
  };
  // Set afterwards because the ID of `lin` is random and does not exist until the object above is
  // complete.
  users.wei.referredBy = users.lin.id;
  users.su.referredBy = users.lin.id;
  return users;
}

export type Accounts = Map<string, Account>;

/**
 * Accepts any input without throwing for a missing one: undefined becomes the text "undefined",
 * which then matches no ordinary address.
 */
export const normalizeEmail = (email: unknown): string => String(email).trim().toLowerCase();

/**
 * Returns the first match in the order of insertion, or undefined.
 */
export const findAccount = (accounts: Accounts, is: (account: Account) => boolean): Account | undefined =>
  [...accounts.values()].find(is);

/**
 * Throws instead of returning undefined, so sample data can be attached to the user without a
 * check. The accounts must be in the map first, and the email address must still be the original
 * one.
 */
export function findSampleUser(accounts: Accounts, who: SampleUser): Account {
  const account = findAccount(accounts, ({ email }) => email === SAMPLE_USERS[who].email);
  if (!account) throw notFound('sample user');
  return account;
}

/**
 * An empty string counts as missing, just like null.
 */
export const isProfileComplete = ({ preferences, profile }: Account): boolean =>
  !!preferences.displayName && !!profile.uniqueId;

/**
 * Does not check the ID. `checkUniqueId` relies on that: it builds the address first and then
 * tests whether it parses.
 */
export const profileUrl = (uniqueId: string) => `${ROOT_WEB_ORIGIN}/u/${uniqueId}/`;

/** Returns the normalised ID, and the reason why the user cannot have it. */
export function checkUniqueId(accounts: Accounts, requested: unknown, ownAccount?: Account) {
  // NFKC turns compatibility characters into their plain forms, so full-width "Ｌｉｎ" becomes "Lin"
  // and then "lin". Variants of one ID are thus compared as the same text. A missing value becomes
  // an empty string.
  const uniqueId = String(requested ?? '')
    .normalize('NFKC')
    .trim()
    .toLowerCase();
  // A function, so that the scan runs only when the ID has passed the other checks. The user's own
  // account is skipped; otherwise their current ID would count as taken. The comparison is exact
  // and relies on stored IDs being normalised already.
  const isTaken = () =>
    findAccount(accounts, (account) => account !== ownAccount && account.profile.uniqueId === uniqueId);
  // The first problem found wins: an ID that is both reserved and in use is reported as RESERVED.
  const problem = !parseCanonicalProfileUrl(profileUrl(uniqueId))
    ? 'INVALID'
    : containsProtectedUniqueIdTerm(uniqueId)
      ? 'RESERVED'
      : isTaken()
        ? 'TAKEN'
        : null;
  return { uniqueId, problem } as const;
}
