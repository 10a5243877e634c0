import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { callServer } from '@/core/callServer';
import type { UniqueIdAvailability } from '@/core/contract/records/auth';
import { normalizeEntry, plainUniqueId } from '@/core/contract/typedText';
import { Availability } from '@/features/profile/Availability';
import { MeScreen } from '@/shell/MeScreen';
import { Field, FieldButton, Form, LATIN_CODE_FIELD, Submit, useAction } from '@/ui/form';
import { AuthErrorBlock } from '../AuthErrorBlock';
import { CredentialFields } from '../CredentialFields';
import { rememberEmail } from '../rememberedEmail';

interface RegisterFormProps {
  email: string;
  onChangeEmail: (text: string) => void;
  referral: string;
  onChangeReferral: (text: string) => void;
  onRegistered: (registered: { email: string; verificationEmailSent: boolean }) => void;
}

export function RegisterForm(props: RegisterFormProps) {
  const [password, setPassword] = useState('');
  const [uniqueId, setUniqueId] = useState('');
  const [checked, setChecked] = useState<(UniqueIdAvailability & { text: string }) | null>(null);
  const check = useAction();
  const registration = useAction();
  const uniqueIdField = useRef<TextInput>(null);

  const checkUniqueId = () =>
    check.run(async () => {
      const availability = await callServer('getRegisterUniqueIdAvailability', {
        params: { value: plainUniqueId(uniqueId) },
      });
      setChecked({ ...availability, text: uniqueId });
    });

  const register = () =>
    registration.run(async (withKey) => {
      const email = normalizeEntry(props.email);
      const referralCode = normalizeEntry(props.referral);
      const request = {
        email,
        password,
        uniqueId: plainUniqueId(uniqueId),
        ...(referralCode && { referralCode }),
      };
      const { verificationEmailSent } = await withKey(request, (key) =>
        callServer('register', { body: request, key }),
      );
      rememberEmail(email);
      props.onRegistered({ email, verificationEmailSent });
    });

  return (
    <MeScreen testID="AUTH_REGISTER" title="注册" keyboardAvoiding>
      <Form>
        <CredentialFields
          isNew
          email={props.email}
          onChangeEmail={props.onChangeEmail}
          password={password}
          onChangePassword={setPassword}
          onSubmit={() => uniqueIdField.current?.focus()}
        />
        <Field
          ref={uniqueIdField}
          label="唯一 ID"
          preset={LATIN_CODE_FIELD}
          value={uniqueId}
          onChangeText={(text) => {
            setUniqueId(text);
            setChecked(null);
          }}
          onSubmit={checkUniqueId}
        />
        <FieldButton label="检查唯一 ID" busy={check.pending && '检查中…'} onPress={checkUniqueId} />
        {/* Ignore a response for an ID that has been edited since. */}
        {checked?.text === uniqueId ? <Availability {...checked} /> : null}
        <AuthErrorBlock error={check.error} title="无法检查唯一 ID" />
        <Field
          label="推荐码（可选）"
          preset={LATIN_CODE_FIELD}
          value={props.referral}
          onChangeText={props.onChangeReferral}
          onSubmit={register}
        />
        <AuthErrorBlock
          error={registration.error}
          title="注册失败"
          unclear="账号可能已经创建。请再提交一次确认，不会重复注册。"
        />
        <Submit label="创建账号" pending={registration.pending} onPress={register} />
      </Form>
    </MeScreen>
  );
}
