import { useState } from 'react';
import { RegisterForm } from './register/RegisterForm';
import { RegisterSuccess } from './register/RegisterSuccess';
import { getRememberedEmail } from './rememberedEmail';

/** Makes an account. Nobody is signed in by it: the address has to be verified first. */
export function RegisterScreen({ referralCode = '' }: { referralCode?: string }) {
  const [email, setEmail] = useState(() => getRememberedEmail() ?? '');
  /** What is typed counts until another link brings another code. */
  const [typed, setTyped] = useState({ over: referralCode, referral: referralCode });
  const [registered, setRegistered] = useState<{ email: string; verificationEmailSent: boolean } | null>(
    null,
  );

  // Each of the two forgets the rest of what it held when the other takes its place.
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
      onChangeEmail={setEmail}
      referral={typed.over === referralCode ? typed.referral : referralCode}
      onChangeReferral={(referral) => setTyped({ over: referralCode, referral })}
      onRegistered={setRegistered}
    />
  );
}
