/*
 * Signs users in with Apple or Google, links and unlinks those identities, and lists the ways into
 * an account. The token in a request is first turned into a subject, and provider and subject
 * together are then looked up among the identities stored on the accounts. Sign-in, link and
 * unlink are functions that take a provider and return a handler, so both providers share one
 * implementation. The identity check before a sensitive operation is exported; here it guards
 * unlinking and the request for a password email.
 */
import { identityOfToken, type TestIdentity } from '@/core/platform/web/testIdentities';
import { type Account, createAccount, findAccount, SAMPLE_USERS } from '../accounts';
import { defineArea } from '../area';
import type { OperationRequest } from '../operation';
import { HttpProblem } from '../problems';
import { openSession } from './auth';

type Provider = 'apple' | 'google';

/** The email address that both providers report for each test identity. */
const ADDRESSES: Record<Exclude<TestIdentity, 'rejected'>, string> = {
  new: 'xin@quillspire.example',
  known: SAMPLE_USERS.lin.email,
  unlinked: SAMPLE_USERS.zhou.email,
};

/**
 * Puts the provider into the code: 'apple' with IDENTITY_CONFLICT becomes APPLE_IDENTITY_CONFLICT.
 */
const problem = (provider: Provider, status: number, code: string) =>
  new HttpProblem(status, `${provider.toUpperCase()}_${code}`);

/** Returns the identity in the provider's token. Throws when the token is invalid. */
function subjectOf(provider: Provider, { idToken, identityToken }: Record<string, unknown>) {
  // Apple's token is read from identityToken and Google's from idToken; the other field is
  // ignored.
  const subject = identityOfToken(provider === 'apple' ? identityToken : idToken);
  // Turning 'rejected' away here also narrows the type, which is why ADDRESSES needs no entry for
  // it.
  if (!subject || subject === 'rejected') throw problem(provider, 422, 'CREDENTIAL_INVALID');
  return subject;
}

/**
 * Without a subject this asks whether the provider is linked at all; with one, the subject has to
 * match too.
 */
const has = (account: Account, provider: Provider, subject?: string) =>
  account.identities.some((each) => each.provider === provider && (!subject || each.subject === subject));

/** Confirms the user's identity before a sensitive operation: the token has to belong to a linked identity. */
export function requireLinkedIdentity(
  account: Account,
  provider: Provider,
  credential: Record<string, unknown>,
): void {
  // Checked before the token is read, so a provider that is not linked gives 404 even when the
  // token is invalid.
  if (!has(account, provider)) throw new HttpProblem(404, 'AUTH_IDENTITY_NOT_FOUND');
  if (!has(account, provider, subjectOf(provider, credential)))
    throw problem(provider, 422, 'CREDENTIAL_INVALID');
}

function authMethods({ passwordHash, identities }: Account) {
  // An account with no password and one identity reports unlinkable as false; a password or a
  // second identity makes it true. Keep this in step with the check in unlink.
  const passwordEnabled = passwordHash !== null;
  return {
    passwordEnabled,
    identities: identities.map(({ provider, linkedAt }) => ({
      provider,
      linkedAt,
      authorizationState: 'active',
      unlinkable: passwordEnabled || identities.length > 1,
    })),
  };
}

const signIn =
  (provider: Provider) =>
  ({ body, state, now }: OperationRequest) => {
    const { accounts } = state;
    const subject = subjectOf(provider, body);
    // The linked subject decides who signs in, not the email address, so a linked account is found
    // even if its address differs from ADDRESSES.
    const linked = findAccount(accounts, (account) => has(account, provider, subject));
    if (linked) return openSession(state, linked, now);
    const email = ADDRESSES[subject];
    // An account that merely has the same address is not signed in to or linked automatically. The
    // user has to link the provider from inside that account first.
    if (findAccount(accounts, (account) => account.email === email)) {
      throw problem(provider, 409, 'ACCOUNT_LINK_REQUIRED');
    }
    const linkedAt = new Date(now).toISOString();
    const account = createAccount(
      { email, emailVerified: true, identities: [{ provider, subject, linkedAt }] },
      now,
    );
    // Once stored, the account is found by its identity, so the next sign-in with the same subject
    // opens a session instead of creating a second account.
    accounts.set(account.id, account);
    return openSession(state, account, now);
  };

const link =
  (provider: Provider) =>
  ({ account, body, state, now }: OperationRequest) => {
    const subject = subjectOf(provider, body);
    const owner = findAccount(state.accounts, (each) => has(each, provider, subject));
    // Linking an identity that this account already has is allowed and just renews linkedAt.
    if (owner && owner !== account) throw problem(provider, 409, 'IDENTITY_CONFLICT');
    // An account keeps one identity per provider: linking a second Apple subject replaces the
    // first.
    const others = account.identities.filter((each) => each.provider !== provider);
    account.identities = [...others, { provider, subject, linkedAt: new Date(now).toISOString() }];
    return authMethods(account);
  };

const unlink =
  (provider: Provider) =>
  ({ account, body }: OperationRequest) => {
    requireLinkedIdentity(account, provider, body);
    const others = account.identities.filter((each) => each.provider !== provider);
    // Checked before the identities are changed, so a refused request leaves the account as it
    // was. With no password and Apple as the sole identity, others is empty and the answer is 409.
    if (!account.passwordHash && others.length === 0) {
      throw new HttpProblem(409, 'AUTHENTICATION_METHOD_REQUIRED', 'the last way into the account');
    }
    account.identities = others;
  };

/** Google and Apple. The app's sheet of test identities replaces them in the browser. */
export const identityArea = defineArea({
  handlers: {
    signInWithApple: signIn('apple'),
    signInWithGoogle: signIn('google'),
    linkMyAppleAuthIdentity: link('apple'),
    linkMyGoogleAuthIdentity: link('google'),
    unlinkMyAppleAuthIdentity: unlink('apple'),
    unlinkMyGoogleAuthIdentity: unlink('google'),
    listMyAuthMethods: ({ account }) => authMethods(account),
    listMyAuthIdentities: ({ account }) => authMethods(account),

    requestMyPasswordEnrollment({ account, body, state, now }) {
      const { provider, credential } = body.stepUp ?? {};
      // A provider other than 'apple', or none at all, is treated as Google. The check throws when
      // it fails, so the email below is not sent.
      requireLinkedIdentity(account, provider === 'apple' ? 'apple' : 'google', credential ?? {});
      state.accountEmails.send('reset', account, now);
    },
  },
  controls: {
    /** Removes the password, and links only these providers. Sessions stay open. */
    removePassword(state, { email, providers }: { email: string; providers: Provider[] }) {
      // An unknown address is ignored without an error. The linked identities get the subject
      // 'known', so a token for that test identity passes the checks above.
      const account = findAccount(state.accounts, (each) => each.email === email);
      if (!account) return;
      account.passwordHash = null;
      account.identities = providers.map((provider) => ({
        provider,
        subject: 'known',
        linkedAt: account.createdAt,
      }));
    },
  },
});
