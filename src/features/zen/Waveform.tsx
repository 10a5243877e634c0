import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useIsForeground, useReduceMotion } from '@/ui/hooks';
import { motion, useTheme } from '@/ui/theme';

/** How high each bar stands at its highest, of 20. */
const BARS = [10, 18, 8, 20, 12];
const RESTING = { transform: [{ scaleY: 0.35 }], animationTimingFunction: 'ease-in-out' } as const;
const STANDING = { transform: [{ scaleY: 1 }], animationTimingFunction: 'ease-in-out' } as const;

/** Every bar rests a little longer than the one before it, so that they drift apart. */
function pulse(bar: number) {
  const rest = 80 * bar;
  const duration = motion.playingPulse.period + rest;
  const percent = (ms: number) => `${(100 * ms) / duration}%` as const;
  return {
    animationName: {
      '0%': RESTING,
      [percent(rest)]: RESTING,
      [percent(rest + motion.playingPulse.period / 2)]: STANDING,
      '100%': RESTING,
    },
    animationDuration: duration,
    animationIterationCount: 'infinite',
  } as const;
}

const PULSES = BARS.map((_, bar) => pulse(bar));

/** Marks the current track. Moves while it is seen, unless the system asks for less motion. */
export function Waveform({ size = 20 }: { size?: number }) {
  const { colors } = useTheme();
  const isForeground = useIsForeground();
  const moves = useReduceMotion() === false;
  return (
    <View aria-hidden style={[styles.bars, { height: size }]}>
      {BARS.map((height, bar) => (
        <Animated.View
          // biome-ignore lint/suspicious/noArrayIndexKey: the bars never change places
          key={bar}
          style={[
            styles.bar,
            { height: (height / 20) * size, backgroundColor: colors['accent.playing'] },
            moves && PULSES[bar],
            { animationPlayState: isForeground ? 'running' : 'paused' },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', alignItems: 'flex-end', gap: 2, width: 22 },
  bar: { width: 3, borderRadius: 2, transformOrigin: 'bottom' },
});
