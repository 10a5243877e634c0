import { View } from 'react-native';
import { usePlayingPulse } from '@/ui/hooks';
import { components, motion } from '@/ui/theme';

const SIZE = components.tabBar.playingDot;

export function PlayingDot({ color }: { color: string }) {
  const isLarge = ((usePlayingPulse() ?? 0) / motion.playingPulse.period) % 1 > 0;
  return (
    <View
      aria-hidden
      style={{
        width: SIZE,
        height: SIZE,
        borderRadius: SIZE / 2,
        backgroundColor: color,
        transform: [{ scale: isLarge ? 1.5 : 1 }],
        // Without this, a browser redraws more than the dot in every step.
        willChange: 'transform',
      }}
    />
  );
}
