import { useState } from 'react';
import type { IdentityCheck } from './identityChecks';

/** The identity check that the user has chosen. */
export function useIdentityCheck() {
  const [method, setMethod] = useState<IdentityCheck>('password');
  const [password, setPassword] = useState('');
  return {
    method,
    password,
    setPassword,
    choose(next: IdentityCheck) {
      if (next !== 'password') setPassword('');
      setMethod(next);
    },
  };
}

export type ChosenIdentityCheck = ReturnType<typeof useIdentityCheck>;
