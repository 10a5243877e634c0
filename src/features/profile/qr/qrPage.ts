import { ME_ROUTES } from '@/shell/meRoutes';

/** The page with the scanner and the user's own code. */
export const qrPage = (mode: 'my-code' | 'scan') => ({
  pathname: ME_ROUTES.MSG_PROFILE_QR_SCANNER,
  params: { mode },
});
