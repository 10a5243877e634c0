import type { ReactNode } from 'react';
import { useFlag } from '@/core/services';
import { FeatureUnavailable } from './FeatureUnavailable';
import { Page } from './Page';
import { RequireSession } from './session/RequireSession';

interface AiScreenProps {
  title: string;
  /** Says why the user should sign in. */
  reason: string;
  /**
   * The whole screen, with its own header. It is mounted only while the assistant is switched on and a user is signed
   * in, and starts again for another user.
   */
  children: ReactNode;
}

/**
 * Put it around every private screen of the assistant. While the assistant is switched off, it says so instead of
 * asking the user to sign in.
 */
export function AiScreen({ title, reason, children }: AiScreenProps) {
  if (useFlag('ai_features')) {
    return (
      <RequireSession title={title} reason={reason}>
        {children}
      </RequireSession>
    );
  }
  return (
    <Page title={title}>
      <FeatureUnavailable />
    </Page>
  );
}
