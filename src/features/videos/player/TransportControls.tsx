import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon, type IconGlyph, Pressable44 } from '@/ui/primitives';
import { PauseIcon, PlayIcon, SkipBackIcon, SkipForwardIcon } from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';
import { SymbolDisc } from './SymbolDisc';
import { VIDEO_SEEK_ACCENT_TOKEN } from './seek/seekControl';

interface TransportIconProps {
  icon: IconGlyph;
  size: number;
  enabled?: boolean;
}

export function TransportIcon({ icon, size, enabled = true }: TransportIconProps) {
  const { colors } = useTheme();
  const color = colors[enabled ? VIDEO_SEEK_ACCENT_TOKEN : 'text.tertiary'];
  return <Icon icon={icon} size={size} color={color} filled />;
}

interface SkipButtonProps {
  icon: IconGlyph;
  label: string;
  testID: string;
  onPress?: () => void;
}

const SkipButton = ({ icon, label, testID, onPress }: SkipButtonProps) => (
  <Pressable44
    testID={testID}
    accessibilityLabel={label}
    disabled={!onPress}
    onPress={onPress}
    style={styles.skip}
  >
    <SymbolDisc size={48}>
      <TransportIcon icon={icon} size={36} enabled={Boolean(onPress)} />
    </SymbolDisc>
  </Pressable44>
);

interface TransportControlsProps {
  idPrefix: string;
  playing: boolean;
  onToggle: () => void;
  /** Without a callback, the button is shown but disabled. */
  onPrevious?: () => void;
  onNext?: () => void;
  /** Insets from the edges of the stage. */
  style?: StyleProp<ViewStyle>;
}

/** The buttons in the middle of the video. Touches beside them reach what is below. */
export function TransportControls({
  idPrefix,
  playing,
  onToggle,
  onPrevious,
  onNext,
  style,
}: TransportControlsProps) {
  return (
    <View testID={`${idPrefix}-transport`} style={[StyleSheet.absoluteFill, styles.row, style]}>
      <SkipButton
        icon={SkipBackIcon}
        label="播放上一集"
        testID={`${idPrefix}-previous`}
        onPress={onPrevious}
      />
      <Pressable44
        testID={`${idPrefix}-play-pause`}
        accessibilityLabel={playing ? '暂停视频' : '播放视频'}
        onPress={onToggle}
        style={styles.toggle}
      >
        <SymbolDisc size={68}>
          <TransportIcon icon={playing ? PauseIcon : PlayIcon} size={56} />
        </SymbolDisc>
      </Pressable44>
      <SkipButton icon={SkipForwardIcon} label="播放下一集" testID={`${idPrefix}-next`} onPress={onNext} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 28,
    pointerEvents: 'box-none',
  },
  skip: { width: 64, height: 64, alignItems: 'center', justifyContent: 'center' },
  toggle: { width: 88, height: 88, alignItems: 'center', justifyContent: 'center' },
});
