import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { CURRENT_PASSWORD_FIELD, EMAIL_FIELD, Field, NEW_PASSWORD_FIELD } from '@/ui/form';

export interface Credentials {
  email: string;
  onChangeEmail: (text: string) => void;
  password: string;
  onChangePassword: (text: string) => void;
}

interface CredentialFieldsProps extends Credentials {
  /** For a new account: more fields follow. */
  isNew?: boolean;
  /** Called by the keyboard's submit key in the password field. */
  onSubmit: () => void;
}

export function CredentialFields({ isNew = false, onSubmit, ...credentials }: CredentialFieldsProps) {
  const passwordField = useRef<TextInput>(null);
  return (
    <>
      <Field
        label="邮箱"
        preset={EMAIL_FIELD}
        value={credentials.email}
        onChangeText={credentials.onChangeEmail}
        returnKeyType="next"
        onSubmit={() => passwordField.current?.focus()}
      />
      <Field
        ref={passwordField}
        label="密码"
        preset={isNew ? NEW_PASSWORD_FIELD : CURRENT_PASSWORD_FIELD}
        value={credentials.password}
        onChangeText={credentials.onChangePassword}
        returnKeyType={isNew ? 'next' : 'done'}
        onSubmit={onSubmit}
      />
    </>
  );
}
