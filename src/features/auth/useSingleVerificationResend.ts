import { useRef, useState } from 'react';
import { callServer } from '@/core/callServer';
import { wasNeverSent } from '@/core/operations';
import type { FormError } from '@/ui/form';
import { authError } from './authError';

/**
 * Requests another verification email, but only one, because the first may arrive even after an error. A request that
 * was never sent can be retried. `reset` allows another email, and ignores a request that is still running.
 */
export function useSingleVerificationResend(title: string) {
  const current = useRef<object | null>(null);
  const [state, setState] = useState<'unused' | 'running' | 'failed' | 'accepted'>('unused');
  const [error, setError] = useState<FormError | null>(null);

  async function send(email: string): Promise<void> {
    if (current.current) return;
    const request = {};
    current.current = request;
    setState('running');
    setError(null);
    const failure: unknown = await callServer('resendVerification', { body: { email } }).then(
      () => null,
      (error) => error,
    );
    if (current.current !== request) return;
    if (failure) setError(authError(failure, title, '邮件可能已经发送，请先检查邮箱。'));
    const wasSent = !wasNeverSent(failure);
    if (!wasSent) current.current = null;
    setState(!failure ? 'accepted' : wasSent ? 'failed' : 'unused');
  }

  function reset(): void {
    current.current = null;
    setState('unused');
    setError(null);
  }

  return {
    isRunning: state === 'running',
    isFinished: state === 'failed' || state === 'accepted',
    wasAccepted: state === 'accepted',
    error,
    clearError: () => setError(null),
    send,
    reset,
  };
}
