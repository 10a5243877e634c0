import type { TextInputProps } from 'react-native';

// Settings that keyboards and password managers need for a field.

export type FieldPreset = Pick<
  TextInputProps,
  | 'secureTextEntry'
  | 'keyboardType'
  | 'autoComplete'
  | 'textContentType'
  | 'importantForAutofill'
  | 'autoCapitalize'
>;

/** Users sign in with their email, so password managers store the password under it. */
export const EMAIL_FIELD: FieldPreset = {
  keyboardType: 'email-address',
  autoComplete: 'username',
  textContentType: 'username',
  importantForAutofill: 'yes',
  autoCapitalize: 'none',
};

export const CURRENT_PASSWORD_FIELD: FieldPreset = {
  secureTextEntry: true,
  autoComplete: 'current-password',
  textContentType: 'password',
  importantForAutofill: 'yes',
  autoCapitalize: 'none',
};

export const NEW_PASSWORD_FIELD: FieldPreset = {
  secureTextEntry: true,
  autoComplete: 'new-password',
  textContentType: 'newPassword',
  importantForAutofill: 'yes',
  autoCapitalize: 'none',
};

/** For codes that should neither be remembered nor filled in. */
export const OPAQUE_CODE_FIELD: FieldPreset = {
  autoComplete: 'off',
  textContentType: 'none',
  importantForAutofill: 'no',
  autoCapitalize: 'none',
};

/** For codes in Latin letters: an iPhone shows a keyboard that has them. */
export const LATIN_CODE_FIELD: FieldPreset = { ...OPAQUE_CODE_FIELD, keyboardType: 'ascii-capable' };
