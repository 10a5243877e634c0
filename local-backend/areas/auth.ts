import { randomBytes, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto';
import { DEFAULT_ZEN_PREFERENCES, type ZenPreferences } from '@/features/zen/preferences';
import { type Handlers, HttpProblem, invalid } from '../operation';

export interface Account {
  id: string;
  email: string;
  emailVerified: boolean;
  passwordHash: string | null;
  preferences: Preferences;
  createdAt: string;
}

/** What a person sets for themselves. */
interface Preferences {
  displayName: string | null;
  personalInstructions: string | null;
  preferredLanguage: string | null;
  deepResearchEnabled: boolean;
  zenMusic: ZenPreferences;
  readerFont: string | null;
  defaultPersonaSlug: string | null;
}

const INITIAL_PREFERENCES: Preferences = {
  displayName: null,
  personalInstructions: null,
  preferredLanguage: null,
  deepResearchEnabled: false,
  zenMusic: DEFAULT_ZEN_PREFERENCES,
  readerFont: null,
  defaultPersonaSlug: null,
};

/** The person who can sign in from the first minute. */
export const SAMPLE_ACCOUNT = { email: 'lin@quillspire.example', password: 'quillspire-2026' };

export function createAccounts() {
  const accounts = new Map<string, Account>();
  const sample: Account = {
    id: randomUUID(),
    email: SAMPLE_ACCOUNT.email,
    emailVerified: true,
    passwordHash: hashPassword(SAMPLE_ACCOUNT.password),
    preferences: { ...INITIAL_PREFERENCES, displayName: '林间' },
    createdAt: '2026-01-05T03:00:00.000Z',
  };
  accounts.set(sample.id, sample);
  return accounts;
}

function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return `${salt.toString('base64')}:${scryptSync(password, salt, 32).toString('base64')}`;
}

function isPassword(password: string, hash: string): boolean {
  const [salt = '', expected = ''] = hash.split(':').map((part) => Buffer.from(part, 'base64'));
  return timingSafeEqual(scryptSync(password, salt, 32), expected as Buffer);
}

const publicUser = ({ id, email, emailVerified }: Account) => ({ id, email, emailVerified });

function accountRecord(account: Account) {
  const { zenMusic, readerFont, defaultPersonaSlug, ...preferences } = account.preferences;
  return {
    ...publicUser(account),
    ...preferences,
    personalization: {
      defaultPersonaSlug,
      personaModelDefaults: {},
      zenMusic,
      reader: { font: readerFont },
      capture: { selectionEnabled: true },
    },
    referralCode: account.id.slice(0, 8).toUpperCase(),
    createdAt: account.createdAt,
  };
}

export const authHandlers: Handlers = {
  login({ body, state, now }) {
    if (typeof body.email !== 'string' || typeof body.password !== 'string') {
      throw invalid({ email: 'an address and a password are needed' });
    }
    const email = body.email.trim().toLowerCase();
    const account = [...state.accounts.values()].find((each) => each.email === email);
    if (!account?.passwordHash || !isPassword(body.password, account.passwordHash)) {
      throw new HttpProblem(401, 'INVALID_CREDENTIALS', 'wrong address or password');
    }
    if (!account.emailVerified) throw new HttpProblem(403, 'EMAIL_NOT_VERIFIED');
    return { ...state.sessions.open(account.id, now), user: publicUser(account) };
  },

  refreshToken({ body, state, now }) {
    const renewed = state.sessions.refresh(String(body.refreshToken), now);
    const account = renewed && state.accounts.get(renewed.accountId);
    if (!account) throw new HttpProblem(401, 'REFRESH_INVALID', 'sign in again');
    return { ...renewed.tokens, user: publicUser(account) };
  },

  logout({ state, sessionId }) {
    state.sessions.close(sessionId);
  },

  getMe: ({ account }) => accountRecord(account),

  updateMyPreferences({ account, body }) {
    const { preferences } = account;
    const unknown = Object.keys(body).filter((name) => !Object.hasOwn(preferences, name));
    if (unknown.length > 0) throw invalid(Object.fromEntries(unknown.map((name) => [name, 'unknown'])));
    account.preferences = {
      ...preferences,
      ...body,
      zenMusic: { ...preferences.zenMusic, ...body.zenMusic },
    };
    return accountRecord(account);
  },
};
