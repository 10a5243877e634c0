import type { TextInputProps } from 'react-native';
import { NEW_USERNAME } from './newUsername';

// What keyboards and password managers need to know of a field.

export type FieldPreset = Pick<
  TextInputProps,
  | 'secureTextEntry'
  | 'keyboardType'
  | 'autoComplete'
  | 'textContentType'
  | 'importantForAutofill'
  | 'autoCapitalize'
>;

export const EMAIL_FIELD: FieldPreset = {
  keyboardType: 'email-address',
  autoComplete: 'email',
  textContentType: 'emailAddress',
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

export const UNIQUE_ID_FIELD: FieldPreset = {
  autoComplete: NEW_USERNAME,
  textContentType: 'username',
  importantForAutofill: 'yes',
  autoCapitalize: 'none',
};

/** For codes that nobody remembers and nothing should fill in. */
export const OPAQUE_CODE_FIELD: FieldPreset = {
  autoComplete: 'off',
  textContentType: 'none',
  importantForAutofill: 'no',
  autoCapitalize: 'none',
};
