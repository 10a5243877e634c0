import { StyleSheet, View } from 'react-native';
import { useAudioSnapshot } from '@/core/services';
import { usePlayingPulse } from '@/ui/hooks';
import { motion, useTheme } from '@/ui/theme';
import { useIsSilent } from './useZenPlayer';

/** The maximum height of each bar, out of 20. */
const BARS = [10, 18, 8, 20, 12];
const LOWEST = 0.35;

/** Each bar pauses a little longer than the previous one, so that they do not move in step. */
function scaleOf(bar: number, pulseMs: number): number {
  const { period } = motion.playingPulse;
  const pause = 80 * bar;
  const share = Math.max(0, (pulseMs % (period + pause)) - pause) / period;
  return LOWEST + (1 - LOWEST) * Math.sin(share * Math.PI) ** 2;
}

/**
 * Marks the current track. The bars move while music is heard and the screen is visible, unless the system asks for
 * less motion.
 */
export function Waveform({ size = 20 }: { size?: number }) {
  const { colors } = useTheme();
  const isPlaying = useAudioSnapshot(({ status }) => status === 'playing');
  const isSilent = useIsSilent();
  const pulseMs = usePlayingPulse(isPlaying && !isSilent);
  return (
    <View aria-hidden style={[styles.bars, { height: size }]}>
      {BARS.map((height, bar) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: the order of the bars never changes
          key={bar}
          style={[
            styles.bar,
            {
              height: (height / 20) * size,
              backgroundColor: colors['accent.playing'],
              transform: [{ scaleY: pulseMs === null ? 1 : scaleOf(bar, pulseMs) }],
            },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', alignItems: 'flex-end', gap: 2, width: 22 },
  bar: { width: 3, borderRadius: 2, transformOrigin: 'bottom', willChange: 'transform' },
});
