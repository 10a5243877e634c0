import { screenRoute } from '@/core/navigation';

/** The page with the camera for others' codes, and the person's own code. */
export const qrPage = (mode: 'my-code' | 'scan') => ({
  pathname: screenRoute('MSG_PROFILE_QR_SCANNER'),
  params: { mode },
});
