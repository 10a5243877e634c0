import { screenRoute } from '@/core/navigation';

/** The screens of the settings tab, by their IDs. */
export const ME_ROUTES = {
  ME_HOME: screenRoute('ME_HOME'),
  WALLET_HOME: screenRoute('WALLET_HOME'),
  MSG_PROFILE_EDIT: screenRoute('MSG_PROFILE_EDIT'),
  MSG_PROFILE_QR_SCANNER: screenRoute('MSG_PROFILE_QR_SCANNER'),
  ACCOUNT_SETTINGS: screenRoute('ACCOUNT_SETTINGS'),
  READER_SETTINGS: screenRoute('READER_SETTINGS'),
  MSG_AI_SETTINGS: screenRoute('MSG_AI_SETTINGS'),
  NOTIFICATION_SETTINGS: screenRoute('NOTIFICATION_SETTINGS'),
  ACCOUNT_DATA: screenRoute('ACCOUNT_DATA'),
  ACCOUNT_DELETE: screenRoute('ACCOUNT_DELETE'),
  ACCOUNT_API_KEYS: screenRoute('ACCOUNT_API_KEYS'),
  ABOUT: screenRoute('ABOUT'),
  APP_DIAGNOSTICS: screenRoute('APP_DIAGNOSTICS'),
};

/** The sign-in screens that the settings tab opens itself. */
export const AUTH_ROUTES = {
  register: screenRoute('AUTH_REGISTER'),
  forgotPassword: screenRoute('AUTH_FORGOT_PASSWORD'),
};
