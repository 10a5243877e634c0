import { useState } from 'react';
import type { IdentityCheck } from './identityChecks';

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
