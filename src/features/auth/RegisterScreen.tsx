import { useState } from 'react';
import { RegisterForm } from './register/RegisterForm';
import { RegisterSuccess } from './register/RegisterSuccess';

/** Makes an account. Nobody is signed in by it: the address has to be verified first. */
export function RegisterScreen({ referralCode = '' }: { referralCode?: string }) {
  const [email, setEmail] = useState('');
  const [referral, setReferral] = useState(referralCode);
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
      referral={referral}
      onChangeReferral={setReferral}
      onRegistered={setRegistered}
    />
  );
}
