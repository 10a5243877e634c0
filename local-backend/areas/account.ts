/*
 * Serves the signed-in user's own data: preferences, messaging profile, messaging settings, data
 * export and browser sessions. Handlers check the request, change the `account` object, and build
 * their reply from the changed object through `meRecord` or `ownProfile`. The display name is
 * stored once, in the preferences, but both the preferences and the profile handlers can set it.
 * Changes of the unique ID also have to respect a waiting time, which the availability check and
 * the update both read from `uniqueIdCanChangeAt`.
 */
import { ACCOUNT_DATA_EXPORT_SCHEMA } from '@/core/contract/account';
import { containsProtectedDisplayNicknameTerm } from '@/core/contract/identity';
import type { MeRecord } from '@/core/contract/records/account';
import type { OwnMessagingProfile } from '@/core/contract/records/profile';
import { isBlank } from '@/core/contract/typedText';
import { type Account, checkUniqueId, findAccount, isProfileComplete, profileUrl } from '../accounts';
import { defineArea } from '../area';
import { balanceOf } from '../credits';
import { HttpProblem, invalid, notFound } from '../problems';
import { optionalText, requiredText } from '../requiredText';
import type { State } from '../state';
import { personasOf } from './assistant/samplePersonas';
import { UNIQUE_ID_PROBLEMS } from './auth';

/**
 * Shared by both handlers that set the display name, so that they agree on the limit.
 */
const MAX_NAME = 80;
const MAX_INSTRUCTIONS = 8000;
/** Minimum time between two changes of the unique ID. */
const UNIQUE_ID_COOLDOWN_MS = 30 * 24 * 60 * 60 * 1000;

function meRecord(account: Account, { deletions }: State): MeRecord {
  const { id, email, emailVerified, referralCode, createdAt } = account;
  // The three named fields go under `personalization`. The rest is spread into the top level of
  // the reply, so a new field in `Preferences` shows up there unless it is taken out here.
  const { zenMusic, readerFont, defaultPersonaSlug, ...preferences } = account.preferences;
  // A status other than "processing" is reported as "pending" below. Without an active deletion,
  // the field is undefined.
  const deletion = deletions.findActive(id);
  return {
    id,
    email,
    emailVerified,
    ...preferences,
    messagingProfileComplete: isProfileComplete(account),
    accountDeletion: deletion
      ? {
          requestId: deletion.requestId,
          status: deletion.status === 'processing' ? 'processing' : 'pending',
          scheduledPurgeAt: deletion.scheduledPurgeAt,
        }
      : undefined,
    personalization: {
      defaultPersonaSlug,
      personaModelDefaults: {},
      zenMusic,
      reader: { font: readerFont },
      capture: { selectionEnabled: true },
    },
    referralCode,
    createdAt,
  };
}

/**
 * When the next change is allowed, or null if it is allowed now. After a change 10 days ago the
 * result is 20 days ahead; after exactly 30 days it is null.
 */
function uniqueIdCanChangeAt({ profile }: Account, now: number): string | null {
  // Without an earlier change the end is 0, which is never later than the current time.
  const end = profile.uniqueIdChangedAt ? Date.parse(profile.uniqueIdChangedAt) + UNIQUE_ID_COOLDOWN_MS : 0;
  return end > now ? new Date(end).toISOString() : null;
}

/**
 * The address is filled in whenever there is an ID, even if the public profile is switched off. A
 * missing display name becomes an empty string here, whereas `meRecord` leaves it null.
 */
function ownProfile(account: Account, now: number): OwnMessagingProfile {
  const { avatarUrl, initialDmAccess, ...profile } = account.profile;
  return {
    ...profile,
    profileRef: account.id,
    publicProfileUrl: profile.uniqueId && profileUrl(profile.uniqueId),
    displayNickname: account.preferences.displayName ?? '',
    avatar: { seed: account.id, url: avatarUrl },
    acceptsMessages: initialDmAccess === 'open',
    uniqueIdCanChangeAt: uniqueIdCanChangeAt(account, now),
  };
}

export const accountArea = defineArea({
  handlers: {
    getMe: ({ account, state }) => meRecord(account, state),

    // All checks come before the assignment, so a refused request leaves the preferences as they
    // were.
    updateMyPreferences({ account, body, state }) {
      const { preferences } = account;
      // `Object.hasOwn` ignores inherited names, so a key such as "toString" is refused too.
      const unknown = Object.keys(body).filter((name) => !Object.hasOwn(preferences, name));
      if (unknown.length > 0) throw invalid(Object.fromEntries(unknown.map((name) => [name, 'unknown'])));
      if (body.displayName) requiredText(body.displayName, 'displayName', MAX_NAME);
      optionalText(body.personalInstructions, 'personalInstructions', MAX_INSTRUCTIONS);
      const persona = body.defaultPersonaSlug;
      // The persona has to be one that this user has. Null skips the lookup and clears the
      // default.
      if (persona && !personasOf(account, state).some(({ slug }) => slug === persona))
        throw notFound('persona');
      // `zenMusic` comes after `...body` so that a request with some of its fields keeps the
      // others. If the request has none, spreading undefined adds nothing.
      account.preferences = {
        ...preferences,
        ...body,
        zenMusic: { ...preferences.zenMusic, ...body.zenMusic },
      };
      return meRecord(account, state);
    },

    exportMyAccountData: ({ account, state }) => ({
      schema: ACCOUNT_DATA_EXPORT_SCHEMA,
      account: meRecord(account, state),
      balance: balanceOf(account.credits),
    }),

    getOwnMessagingProfile: ({ account, now }) => ownProfile(account, now),

    getMessagingUniqueIdAvailability({ account, query, state, now }) {
      const { uniqueId, problem } = checkUniqueId(state.accounts, query.get('uniqueId'), account);
      // The user's current ID is exempt, since keeping it is not a change.
      const isInCooldown =
        uniqueId !== account.profile.uniqueId && uniqueIdCanChangeAt(account, now) !== null;
      // The waiting time takes precedence: during it, even an ID that is taken is reported as
      // "cooldown".
      const reason = isInCooldown ? 'cooldown' : problem ? UNIQUE_ID_PROBLEMS[problem].reason : undefined;
      return { available: !reason, normalizedUniqueId: uniqueId, reason };
    },

    // The defaults below apply to fields that are absent, so a request can send just what it
    // changes. Nothing is assigned to the account until all checks have passed.
    updateOwnMessagingProfile({ account, body, state, now }) {
      const { profile, preferences } = account;
      const {
        uniqueId: requested,
        displayNickname = preferences.displayName,
        about = profile.about,
        publicProfileEnabled = profile.publicProfileEnabled,
      } = body;
      // The fallback "我" is simply not blank. It lets a user who has no display name yet save
      // other fields.
      if (isBlank(displayNickname ?? '我') || containsProtectedDisplayNicknameTerm(displayNickname ?? '')) {
        throw invalid({ displayNickname: '不能为空，也不能使用保留的名字' });
      }
      optionalText(displayNickname, 'displayNickname', MAX_NAME);
      const next = { ...profile, about, publicProfileEnabled };
      // A form that sends the current ID along with other fields skips these checks, and so can be
      // saved during the waiting time.
      if (requested !== undefined && requested !== profile.uniqueId) {
        const { uniqueId, problem } = checkUniqueId(state.accounts, requested, account);
        if (problem === 'INVALID' || problem === 'RESERVED') {
          throw invalid({ uniqueId: UNIQUE_ID_PROBLEMS[problem].reason });
        }
        // The problem can only be TAKEN here. It gets the same 409 as a change that comes too
        // early.
        if (problem || uniqueIdCanChangeAt(account, now)) {
          throw new HttpProblem(409, 'MESSAGING_PROFILE_CONFLICT');
        }
        // Stores the normalised form, which `checkUniqueId` needs for its exact comparison.
        next.uniqueId = uniqueId;
        // Choosing the first ID does not count as a change.
        if (profile.uniqueId) next.uniqueIdChangedAt = new Date(now).toISOString();
      }
      account.profile = next;
      account.preferences = { ...preferences, displayName: displayNickname };
      return { profile: ownProfile(account, now) };
    },

    getMessagingSettings: ({ account }) => ({
      initialDmAccess: account.profile.initialDmAccess,
    }),
    updateMessagingSettings({ account, body }) {
      if (body.initialDmAccess !== 'open' && body.initialDmAccess !== 'nobody') {
        throw invalid({ initialDmAccess: 'open or nobody' });
      }
      account.profile.initialDmAccess = body.initialDmAccess;
      return { initialDmAccess: account.profile.initialDmAccess };
    },

    listMyWebSessions: ({ account }) => ({ sessions: account.webSessions }),
    revokeMyWebSession({ account, param }) {
      const others = account.webSessions.filter(({ sessionRef }) => sessionRef !== param('sessionRef'));
      // Equal length means that nothing was removed: the reference is unknown, belongs to another
      // user, or was revoked before.
      if (others.length === account.webSessions.length) throw notFound('session');
      account.webSessions = others;
    },
  },
  controls: {
    /** The user's address counts as unverified, as after a change of address. Sessions stay open. */
    unverifyEmail(state, email: string) {
      // Compares the address exactly, without normalising it. An unknown one is ignored.
      const account = findAccount(state.accounts, (each) => each.email === email);
      if (account) account.emailVerified = false;
    },
  },
});
