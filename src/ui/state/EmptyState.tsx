import type { ReactNode } from 'react';
import { Icon, type IconGlyph, Text } from '@/ui/primitives';
import { InboxIcon } from '@/ui/primitives/icons';
import { ActionButton } from './ActionButton';
import { RequestNumber } from './RequestNumber';
import { StateBody } from './StateBody';

export interface StateAction {
  label: string;
  onPress: () => void;
}

export interface EmptyStateProps {
  icon?: IconGlyph;
  title: string;
  hint?: string;
  /** For a state that comes from a response of the server. */
  requestId?: string | null;
  action?: StateAction;
  fullscreen?: boolean;
  /** Shown above the action. */
  children?: ReactNode;
}

export function EmptyState({
  icon = InboxIcon,
  title,
  hint,
  requestId,
  action,
  fullscreen = false,
  children,
}: EmptyStateProps) {
  const button = action ? (
    <ActionButton label={action.label} variant={children ? 'quiet' : 'primary'} onPress={action.onPress} />
  ) : null;
  return (
    <StateBody
      fullscreen={fullscreen}
      actions={
        children || button ? (
          <>
            {children}
            {button}
          </>
        ) : null
      }
    >
      <Icon icon={icon} size={32} tone="tertiary" />
      {/* Announced, so that users of a screen reader notice that a search has found nothing. */}
      <Text role="headline" align="center" accessibilityRole="header" accessibilityLiveRegion="polite">
        {title}
      </Text>
      {hint ? (
        <Text role="caption" tone="secondary" align="center">
          {hint}
        </Text>
      ) : null}
      <RequestNumber id={requestId} />
    </StateBody>
  );
}
