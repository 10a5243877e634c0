import type { VerifyEmailResult } from '@/core/contract/records/auth';

/** Whether the verification has granted credits. The server may send either field, and the first one decides. */
export const grantWasMade = (result: VerifyEmailResult): boolean =>
  (result.freeMonthlyGrantGranted ?? result.signupBonusGranted) === true;
