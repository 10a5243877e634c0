import type { MeRecord } from '@/core/contract/records/account';
import type { OwnMessagingProfile } from '@/core/contract/records/profile';

/** What others need to recognise somebody: a name and a unique id. "unknown" until the server has said. */
export type ProfileCompletionStatus =
  'unknown' | 'complete' | 'needs_display_name' | 'needs_unique_id' | 'needs_both';

type Account = Pick<MeRecord, 'displayName' | 'messagingProfileComplete'>;
type Profile = Pick<OwnMessagingProfile, 'uniqueId'>;

export function completionStatus(me?: Account, profile?: Profile): ProfileCompletionStatus {
  // The profile itself says more than the account's word for it.
  if (!me || (!profile && !me.messagingProfileComplete)) return 'unknown';
  const hasName = !!me.displayName?.trim();
  const hasId = !profile || !!profile.uniqueId;
  if (hasName) return hasId ? 'complete' : 'needs_unique_id';
  return hasId ? 'needs_display_name' : 'needs_both';
}

export type CompletionPage = 'checking' | 'check_error' | 'form' | null;

interface Situation {
  status: ProfileCompletionStatus;
  /** The server has refused a message for want of a complete profile. */
  isRequired: boolean;
  isInMessaging: boolean;
  isReading: boolean;
}

/**
 * What stands over the app. Who merely looks at messages is only asked for what the server says is missing: a network
 * that fails covers nobody's app.
 */
export function completionPage({ status, isRequired, isInMessaging, isReading }: Situation): CompletionPage {
  if (status === 'complete') return null;
  if (status !== 'unknown') return isRequired || isInMessaging ? 'form' : null;
  if (!isRequired) return null;
  return isReading ? 'checking' : 'check_error';
}
