import { View } from 'react-native';
import { Surface, Text, type TextTone } from '@/ui/primitives';
import { type TypographyRole, typographyScale, useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

const TONES: TextTone[] = [
  'primary',
  'secondary',
  'tertiary',
  'link',
  'danger',
  'disabled',
  'playing',
  'warn',
];

const roles = Object.keys(typographyScale) as TypographyRole[];

function Content() {
  const { colors, spacing } = useTheme();
  return (
    <>
      {roles.map((role) => (
        <View key={role}>
          <Text role="micro" tone="tertiary">
            {role}
          </Text>
          <Text role={role}>静夜读书，灯火可亲 Reading by lamplight, 2026</Text>
        </View>
      ))}
      <Text>
        一段正文应当有呼吸：行与行之间留出余地，标点不挤在一起，中文、English 与数字 1,024
        混排时基线平齐。系统字号放大之后，文字换行而不被截断。
      </Text>
      <Text tabular role="title1">
        11:11 / 20:48
      </Text>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing[3] }}>
        {TONES.map((tone) => (
          <Text key={tone} tone={tone}>
            {tone} 文字
          </Text>
        ))}
      </View>
      <Surface level="surface" radius="card" style={{ padding: spacing.cardPadding, gap: spacing[2] }}>
        {TONES.map((tone) => (
          <Text key={tone} role="caption" tone={tone}>
            卡片上的说明文字（{tone}）
          </Text>
        ))}
      </Surface>
      {(
        [
          ['onToast', 'toast.bg'],
          ['onOfflineBar', 'offline.bar.bg'],
          ['onDeletionBanner', 'deletion.banner.bg'],
          ['onBadge', 'badge.fill'],
          ['inverse', 'primary.fill'],
        ] as const
      ).map(([tone, background]) => (
        <View key={tone} style={{ backgroundColor: colors[background], padding: spacing[2] }}>
          <Text role="callout" tone={tone}>
            {tone} 写在自己的底色上
          </Text>
        </View>
      ))}
    </>
  );
}

export const text: GallerySection = { title: 'Text', Content };
