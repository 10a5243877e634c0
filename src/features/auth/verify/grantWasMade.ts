import type { VerifyEmailResult } from '@/core/contract/records/auth';

/** Whether verifying the address brought credits. Of the two fields, the first that is there decides. */
export const grantWasMade = (result: VerifyEmailResult): boolean =>
  (result.freeMonthlyGrantGranted ?? result.signupBonusGranted) === true;
