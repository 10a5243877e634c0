import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { delayedFadeIn } from '@/ui/delayedFadeIn';
import { Skeleton, Text, type TextProps } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { ActionButton } from './ActionButton';

/** After this time, the screen says that loading takes longer than usual. */
const SLOW_AFTER_MS = 10_000;

const entering = delayedFadeIn();

interface LoadingStateProps {
  label?: string;
  rows?: number;
  /** Starts loading again. Offered when it takes long. */
  onRetry?: () => void;
  /** An outline of the coming content, shown from the top instead of the bars. */
  children?: ReactNode;
}

export function LoadingState({ label = '加载中', rows = 3, onRetry, children }: LoadingStateProps) {
  const { colors, spacing } = useTheme();
  const [tries, setTries] = useState(1);
  return (
    <View
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: children ? 'flex-start' : 'center',
        gap: spacing[3],
      }}
    >
      <Animated.View
        entering={entering}
        accessible
        accessibilityRole="progressbar"
        accessibilityLabel={label}
        style={{ alignSelf: 'stretch', alignItems: children ? 'stretch' : 'center', gap: spacing[3] }}
      >
        {children ?? (
          <>
            <ActivityIndicator aria-hidden color={colors['text.secondary']} />
            {Array.from({ length: rows }, (_, row) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the rows are alike and never move
              <Skeleton key={row} width="80%" height={16} />
            ))}
          </>
        )}
      </Animated.View>
      <LongWait
        key={tries}
        onRetry={
          onRetry &&
          (() => {
            setTries(tries + 1);
            onRetry();
          })
        }
      />
    </View>
  );
}

/** Says that loading takes longer than usual, once that is the case. */
export function LongWait({ onRetry, ...text }: Pick<LoadingStateProps, 'onRetry'> & TextProps) {
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), SLOW_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!isLong) return null;
  return (
    <>
      <Text role="caption" tone="secondary" align="center" accessibilityLiveRegion="polite" {...text}>
        比平时慢，还在加载…
      </Text>
      {onRetry ? <ActionButton variant="quiet" label="重试" onPress={onRetry} /> : null}
    </>
  );
}
