import { View } from 'react-native';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { RotateLeftIcon, WarningIcon } from '@/ui/primitives/icons';
import { minHitTarget, useTheme } from '@/ui/theme';

interface ReaderNoticeProps {
  kind: 'warning' | 'recoverable';
  label: string;
  onContinue?: () => void;
  onRestart?: () => void;
  continueLabel?: string;
  restartLabel?: string;
}

/** A notice between the top bar and the page: a problem with the text, or an offer to continue reading elsewhere. */
export function ReaderNotice({
  kind,
  label,
  onContinue,
  onRestart,
  continueLabel = '继续上次阅读',
  restartLabel = '从头阅读',
}: ReaderNoticeProps) {
  const { colors, spacing } = useTheme();
  const isWarning = kind === 'warning';
  return (
    <Surface
      level="surface"
      radius={isWarning ? undefined : 'card'}
      accessibilityRole={isWarning ? 'alert' : 'summary'}
      accessibilityLiveRegion={isWarning ? 'assertive' : 'polite'}
      style={{
        marginHorizontal: spacing.pageMargin,
        marginTop: spacing[2],
        padding: isWarning ? spacing[2] : spacing[3],
        gap: spacing[2],
        borderLeftWidth: isWarning ? 2 : 0,
        borderLeftColor: colors['accent.warn'],
      }}
    >
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[2] }}>
        <Icon icon={isWarning ? WarningIcon : RotateLeftIcon} size={16} tone={isWarning ? 'warn' : 'link'} />
        <Text inLiveRegion role="caption" tone={isWarning ? 'primary' : 'secondary'} style={{ flex: 1 }}>
          {label}
        </Text>
      </View>
      {onContinue && onRestart ? (
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing[2] }}>
          <Choice label={continueLabel} tone="link" onPress={onContinue} />
          <Choice label={restartLabel} tone="secondary" onPress={onRestart} />
        </View>
      ) : null}
    </Surface>
  );
}

function Choice({
  label,
  tone,
  onPress,
}: {
  label: string;
  tone: 'link' | 'secondary';
  onPress: () => void;
}) {
  const { spacing } = useTheme();
  return (
    <Pressable44
      accessibilityLabel={label}
      onPress={onPress}
      style={{ minHeight: minHitTarget, justifyContent: 'center', paddingRight: spacing[2] }}
    >
      <Text role="caption" tone={tone}>
        {label}
      </Text>
    </Pressable44>
  );
}
