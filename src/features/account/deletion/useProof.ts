import { useState } from 'react';
import type { Proof } from './proofs';

/** How the person is going to prove who they are. */
export function useProof() {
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

export type ChosenProof = ReturnType<typeof useProof>;
