import { ME_ROUTES } from '@/shell/meRoutes';

/** The page with the camera for others' codes, and the person's own code. */
export const qrPage = (mode: 'my-code' | 'scan') => ({
  pathname: ME_ROUTES.MSG_PROFILE_QR_SCANNER,
  params: { mode },
});
