import { useState } from 'react';
import { forgetField, useKeptField } from './register/keptRegistration';
import { RegisterForm } from './register/RegisterForm';
import { RegisterSuccess } from './register/RegisterSuccess';
import { getRememberedEmail, rememberEmail } from './rememberedEmail';

/** Creates an account. The user is not signed in yet, because the email has to be verified first. */
export function RegisterScreen({ referralCode = '' }: { referralCode?: string }) {
  const [email, setEmail] = useState(() => getRememberedEmail() ?? '');
  const [referral, setReferral] = useKeptField('referral', { linkCode: referralCode, text: referralCode });
  const [registered, setRegistered] = useState<{ email: string; verificationEmailSent: boolean } | null>(
    null,
  );

  // The form and the success page are separate components, so that each loses its state when the other is shown.
  if (registered) {
    return (
      <RegisterSuccess
        {...registered}
        onEdit={() => {
          setEmail(registered.email);
          setRegistered(null);
        }}
      />
    );
  }
  return (
    <RegisterForm
      email={email}
      onChangeEmail={(text) => {
        setEmail(text);
        rememberEmail(text);
      }}
      referral={referral.linkCode === referralCode ? referral.text : referralCode}
      onChangeReferral={(text) => {
        setReferral({ linkCode: referralCode, text });
        // The same link, opened again, fills in its code.
        if (!text) forgetField('referral');
      }}
      onRegistered={setRegistered}
    />
  );
}
