import { useState } from 'react';
import type { Proof } from './identityChecks';

/** The identity check that the user has chosen. */
export function useIdentityCheck() {
  const [way, setWay] = useState<Proof>('password');
  const [password, setPassword] = useState('');
  return {
    way,
    password,
    setPassword,
    choose(next: Proof) {
      if (next !== 'password') setPassword('');
      setWay(next);
    },
  };
}

export type ChosenProof = ReturnType<typeof useIdentityCheck>;
