import { View } from 'react-native';
import type { CommentOrder } from '@/core/contract/records/engagement';
import { Failure, TextLink } from '@/ui/form';
import { useIsOnline } from '@/ui/hooks';
import { Pressable44, Text } from '@/ui/primitives';
import { copyText } from '@/ui/settings';
import type { StateAction } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import { type CommentWriteFailure, requestIdLabel } from './writeFailure';

/** The result of an action on a comment. */
export interface Notice extends Partial<Pick<CommentWriteFailure, 'kind' | 'fieldNotes' | 'requestId'>> {
  message: string;
  isFailure?: boolean;
  action?: StateAction;
  /** Shown only while the comments are in this order. */
  order?: CommentOrder;
}

export const failureNotice = (failure: CommentWriteFailure): Notice => ({ ...failure, isFailure: true });

interface CommentNoticeProps extends Notice {
  /** Called when the user presses the notice's button. */
  onAct?: () => void;
}

export function CommentNotice({
  kind,
  message,
  isFailure = false,
  fieldNotes = [],
  requestId,
  action,
  onAct,
}: CommentNoticeProps) {
  const { spacing } = useTheme();
  const isOnline = useIsOnline();
  if (kind === 'offline' && isOnline) return null;
  return (
    <View style={{ gap: spacing[1] }}>
      {isFailure ? (
        <Failure>{message}</Failure>
      ) : (
        <Text role="caption" tone="secondary" accessibilityLiveRegion="polite">
          {message}
        </Text>
      )}
      {fieldNotes.map((note) => (
        <Text key={note} role="caption" tone="secondary">
          {note}
        </Text>
      ))}
      {requestId ? (
        <Pressable44
          accessibilityLabel={`${requestIdLabel(requestId)}，长按复制`}
          accessibilityHint="长按复制请求号，便于联系支持"
          longPressLabel="复制请求号"
          onLongPress={() => copyText(requestId, '请求号已复制')}
        >
          <Text role="micro" tone="tertiary" tabular>
            {requestIdLabel(requestId)}
          </Text>
        </Pressable44>
      ) : null}
      {action ? (
        <View style={{ alignItems: 'flex-start' }}>
          <TextLink
            role="caption"
            label={action.label}
            onPress={() => {
              onAct?.();
              action.onPress();
            }}
          />
        </View>
      ) : null}
    </View>
  );
}
