import { Icon, Text } from '@/ui/primitives';
import { InboxIcon } from '@/ui/primitives/icons';
import { ActionButton } from './ActionButton';
import { StateBody } from './StateBody';

export interface StateAction {
  label: string;
  onPress: () => void;
}

export interface EmptyStateProps {
  title: string;
  hint?: string;
  action?: StateAction;
  fullscreen?: boolean;
}

export function EmptyState({ title, hint, action, fullscreen = false }: EmptyStateProps) {
  return (
    <StateBody fullscreen={fullscreen}>
      <Icon icon={InboxIcon} size={32} tone="tertiary" />
      <Text role="headline" align="center">
        {title}
      </Text>
      {hint ? (
        <Text role="caption" tone="secondary" align="center">
          {hint}
        </Text>
      ) : null}
      {action ? <ActionButton label={action.label} onPress={action.onPress} /> : null}
    </StateBody>
  );
}
