import { View } from 'react-native';
import { BilibiliIcon, Icon, type IconTone, Text, YoutubeIcon } from '@/ui/primitives';
import * as glyphs from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

const TONES: IconTone[] = [
  'primary',
  'secondary',
  'tertiary',
  'link',
  'danger',
  'playing',
  'warn',
  'ai',
  'tabActive',
  'tabInactive',
];

const FILLED = [
  glyphs.PlayIcon,
  glyphs.PauseIcon,
  glyphs.SkipBackIcon,
  glyphs.SkipForwardIcon,
  glyphs.HeartIcon,
  glyphs.SpeechBubbleIcon,
  glyphs.BookOpenIcon,
  glyphs.NoteIcon,
  glyphs.SettingsIcon,
];

function Content() {
  const { spacing } = useTheme();
  const row = { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: spacing[3] } as const;
  return (
    <>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing[4] }}>
        {Object.entries(glyphs).map(([name, glyph]) => (
          <View key={name} style={{ width: '25%', alignItems: 'center', gap: spacing[1] }}>
            <View style={{ flexDirection: 'row', alignItems: 'flex-end', gap: spacing[1] }}>
              <Icon icon={glyph} size={16} />
              <Icon icon={glyph} size={22} />
              <Icon icon={glyph} size={28} />
            </View>
            <Text role="micro" tone="secondary" align="center" maxFontSizeMultiplier={1}>
              {name.replace(/Icon$/, '')}
            </Text>
          </View>
        ))}
      </View>
      <View style={row}>
        {FILLED.map((glyph, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
          <View key={index} style={{ gap: spacing[2] }}>
            <Icon icon={glyph} />
            <Icon icon={glyph} filled />
          </View>
        ))}
      </View>
      <View style={row}>
        {TONES.map((tone) => (
          <Icon key={tone} icon={glyphs.SparklesIcon} tone={tone} />
        ))}
      </View>
      <View style={row}>
        <YoutubeIcon size={22} />
        <BilibiliIcon size={22} />
        <Icon icon={glyphs.PlayIcon} size={22} />
        <YoutubeIcon size={48} />
        <BilibiliIcon size={48} />
      </View>
    </>
  );
}

export const icons: GallerySection = { title: 'Icons', Content };
