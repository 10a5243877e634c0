import { StyleSheet, View } from 'react-native';
import type { RepeatMode } from '@/core/media/types';
import { Icon, type IconGlyph, type IconTone, Pressable44, Surface, Text } from '@/ui/primitives';
import {
  MusicIcon,
  PauseIcon,
  PlayIcon,
  RepeatIcon,
  RepeatOneIcon,
  ShuffleIcon,
  SkipBackIcon,
  SkipForwardIcon,
} from '@/ui/primitives/icons';
import { components, useTheme } from '@/ui/theme';
import { androidTouchSlop, REPEAT_LABELS } from './presentation';

interface PlaylistHeaderProps {
  brandName: string;
  slogan: string;
  summaryLabel: string;
  repeat: RepeatMode;
  shuffle: boolean;
  isPlaying: boolean;
  isActive: boolean;
  /** There is no track to start. Music that is already playing can still be controlled. */
  disabled: boolean;
  onPlayPause: () => void;
  onPrevious: () => void;
  onNext: () => void;
  onShuffle: () => void;
  onCycleRepeat: () => void;
  onOpenNowPlaying: () => void;
}

export function PlaylistHeader({
  brandName,
  slogan,
  summaryLabel,
  repeat,
  shuffle,
  isPlaying,
  isActive,
  disabled,
  onPlayPause,
  onPrevious,
  onNext,
  onShuffle,
  onCycleRepeat,
  onOpenNowPlaying,
}: PlaylistHeaderProps) {
  const { colors, radius, spacing } = useTheme();
  const startLabel = isActive ? '播放' : '播放全部';
  const isIdle = disabled && !isActive;
  return (
    <View
      style={{
        paddingHorizontal: spacing.pageMargin,
        paddingTop: spacing[2],
        paddingBottom: spacing[4],
        gap: spacing[4],
      }}
    >
      <View testID="zen-header-identity" style={[styles.identity, { gap: spacing[4] }]}>
        <View
          testID="zen-music-identity"
          accessible
          accessibilityRole="image"
          accessibilityLabel="静澜"
          style={[styles.tile, { borderRadius: radius.card, backgroundColor: colors['accent.playing'] }]}
        >
          <Icon testID="zen-music-identity-icon" icon={MusicIcon} size={28} tone="inverse" />
        </View>
        <View style={[styles.names, { gap: spacing[1] }]}>
          <Pressable44
            accessibilityLabel={`${brandName}，打开正在播放`}
            hitSlop={androidTouchSlop(56, 24)}
            onPress={onOpenNowPlaying}
          >
            <Text role="headline" numberOfLines={1}>
              {brandName}
            </Text>
          </Pressable44>
          <Text role="caption" tone="secondary" numberOfLines={1}>
            {slogan}
          </Text>
          <Text role="caption" tone="tertiary" numberOfLines={1}>
            {summaryLabel}
          </Text>
        </View>
      </View>
      <View testID="zen-header-transport" style={styles.transport}>
        <HeaderButton
          label="随机播放"
          icon={ShuffleIcon}
          tone={shuffle ? 'playing' : 'primary'}
          selected={shuffle}
          disabled={disabled}
          onPress={onShuffle}
        />
        <HeaderButton label="上一首" icon={SkipBackIcon} disabled={isIdle} onPress={onPrevious} />
        <HeaderButton
          primary
          label={isPlaying ? '暂停' : startLabel}
          icon={isPlaying ? PauseIcon : PlayIcon}
          disabled={isIdle}
          onPress={onPlayPause}
        />
        <HeaderButton label="下一首" icon={SkipForwardIcon} disabled={isIdle} onPress={onNext} />
        <HeaderButton
          label={REPEAT_LABELS[repeat]}
          icon={repeat === 'one' ? RepeatOneIcon : RepeatIcon}
          tone={repeat === 'none' ? 'primary' : 'playing'}
          selected={repeat !== 'none'}
          onPress={onCycleRepeat}
        />
      </View>
    </View>
  );
}

interface HeaderButtonProps {
  label: string;
  icon: IconGlyph;
  tone?: IconTone;
  primary?: boolean;
  selected?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

function HeaderButton({
  label,
  icon,
  tone,
  primary = false,
  selected,
  disabled,
  onPress,
}: HeaderButtonProps) {
  const { colors } = useTheme();
  const { w, h } = components.zenHome.headerButtons[primary ? 'play' : 'shuffle'];
  return (
    <Pressable44
      accessibilityLabel={label}
      accessibilityState={{ selected }}
      disabled={disabled}
      hitSlop={androidTouchSlop(w, h)}
      onPress={onPress}
    >
      <Surface
        radius="button"
        hairline={primary ? 'none' : 'all'}
        style={[
          styles.button,
          {
            width: w,
            height: h,
            backgroundColor: colors[primary ? 'primary.fill' : 'quiet.fill'],
            borderColor: colors[selected ? 'accent.playing' : 'quiet.border'],
            opacity: disabled ? 0.4 : 1,
          },
        ]}
      >
        <Icon
          icon={icon}
          size={22}
          tone={tone}
          filled={primary}
          color={primary ? colors['primary.text'] : undefined}
        />
      </Surface>
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  identity: { flexDirection: 'row', alignItems: 'center' },
  tile: { width: 56, height: 56, alignItems: 'center', justifyContent: 'center' },
  names: { flex: 1 },
  transport: { flexDirection: 'row', justifyContent: 'space-between' },
  button: { alignItems: 'center', justifyContent: 'center' },
});
