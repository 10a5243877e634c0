import type { MeRecord } from '@/core/contract/records/account';
import type { OwnMessagingProfile } from '@/core/contract/records/profile';

/** Other users recognise the user by a name and a unique ID. The status is "unknown" until the server has responded. */
export type ProfileCompletionStatus =
  'unknown' | 'complete' | 'needs_display_name' | 'needs_unique_id' | 'needs_both';

type Account = Pick<MeRecord, 'displayName' | 'messagingProfileComplete'>;
type Profile = Pick<OwnMessagingProfile, 'uniqueId'>;

export function completionStatus(me?: Account, profile?: Profile): ProfileCompletionStatus {
  // The profile is more reliable than the flag in the account.
  if (!me || (!profile && !me.messagingProfileComplete)) return 'unknown';
  const hasName = !!me.displayName?.trim();
  const hasId = !profile || !!profile.uniqueId;
  if (hasName) return hasId ? 'complete' : 'needs_unique_id';
  return hasId ? 'needs_display_name' : 'needs_both';
}

export type CompletionPage = 'checking' | 'check_error' | 'form' | null;

interface Situation {
  status: ProfileCompletionStatus;
  /** The server has rejected a message because the profile is incomplete. */
  isRequired: boolean;
  isInMessaging: boolean;
  isFetching: boolean;
}

/**
 * Returns the page that covers the app. Unless the profile is required, only parts that are certainly missing open it:
 * a failed request must not cover the app.
 */
export function completionPage({ status, isRequired, isInMessaging, isFetching }: Situation): CompletionPage {
  if (status === 'complete') return null;
  if (status !== 'unknown') return isRequired || isInMessaging ? 'form' : null;
  if (!isRequired) return null;
  return isFetching ? 'checking' : 'check_error';
}
