import { ME_ROUTES } from '@/shell/meRoutes';

export const qrPage = (mode: 'my-code' | 'scan') => ({
  pathname: ME_ROUTES.MSG_PROFILE_QR_SCANNER,
  params: { mode },
});
