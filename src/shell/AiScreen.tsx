import type { ReactNode } from 'react';
import { useFlag } from '@/core/services';
import { FeatureUnavailable } from './FeatureUnavailable';
import { Page } from './Page';
import { RequireSession } from './session/RequireSession';

interface AiScreenProps {
  title: string;
  /** Why a sign-in is asked for. */
  reason: string;
  /** The whole screen with its own header. It is there only while the assistant is, and belongs to one person. */
  children: ReactNode;
}

/** In front of every private screen of the assistant. Switched off it asks for nothing, not even for a sign-in. */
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
