import { APP_WEB_ORIGIN } from '@/core/contract/origins';

export const ACCOUNT_DELETION_GRACE_DAYS = 14;
/** The records that are kept after an account has been deleted. */
export const ACCOUNT_DELETION_RETAINED_RECORD_CATEGORIES = [
  'financial_ledger',
  'moderation_evidence',
] as const;
export const ACCOUNT_DELETION_PUBLIC_STATUS_URL_PATTERN = `${APP_WEB_ORIGIN}/account-deletion/{requestId}`;

export const ACCOUNT_DATA_EXPORT_SCHEMA = 'quillspire.account-export/1';
export const ACCOUNT_DATA_EXPORT_TRANSACTION_LIMIT = 1000;

export const SIGNUP_BONUS_CREDITS = 100;
export const REFERRAL_SIGNUP_REWARD_CREDITS = 1000;
