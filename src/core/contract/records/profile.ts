/*
 * Defines how the user's own messaging profile is read and changed, and how an ID is checked for
 * availability. Reading and updating share one profile record, but the update response wraps it in
 * `profile`. Apart from `profileRef`, a missing field gets a fallback, so a sparse profile stays
 * readable.
 */
import { flag, id, name, or, orNull, type Parsed, record, text, typed } from '../parsers';
import { uniqueIdAvailability } from './auth';
import type { DomainOperations } from './operationRecords';

/** The user's own profile in direct messages. */
const ownProfile = record({
  profileRef: id,
  /** Null until the user has chosen an ID. */
  uniqueId: orNull(text),
  publicProfileUrl: orNull(text),
  displayNickname: or(name, ''),
  avatar: or(record({ seed: or(text, ''), url: orNull(text) }), { seed: '', url: null }),
  about: orNull(text),
  acceptsMessages: or(flag, false),
  publicProfileEnabled: or(flag, false),
  uniqueIdChangedAt: orNull(text),
  /** Null when the ID can be changed now. */
  uniqueIdCanChangeAt: orNull(text),
});
export type OwnMessagingProfile = Parsed<typeof ownProfile>;

export interface OwnMessagingProfileUpdate {
  uniqueId?: string;
  displayNickname?: string;
  /**
   * Null is a value of its own here, different from leaving the field out.
   */
  about?: string | null;
  publicProfileEnabled?: boolean;
}

export const profileOperations = {
  getOwnMessagingProfile: { response: ownProfile },
  updateOwnMessagingProfile: {
    body: typed<OwnMessagingProfileUpdate>(),
    response: record({ profile: ownProfile }),
  },
  getMessagingUniqueIdAvailability: { query: typed<{ uniqueId: string }>(), response: uniqueIdAvailability },
} satisfies DomainOperations;
