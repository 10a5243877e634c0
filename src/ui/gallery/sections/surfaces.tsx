import { View } from 'react-native';
import { SheetSurface, Skeleton, Surface, type SurfaceLevel, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

const LEVELS: SurfaceLevel[] = [
  'canvas',
  'surface',
  'surface3.warm',
  'surface3.cool',
  'surface3.attention',
  'surface3.ai',
  'elevated',
];

function Content() {
  const { colors, spacing } = useTheme();
  const padding = spacing.cardPadding;
  return (
    <>
      {LEVELS.map((level) => (
        <Surface key={level} level={level} radius="card" hairline="all" style={{ padding }}>
          <Text role="headline">{level}</Text>
          <Text role="caption" tone="secondary">
            卡片上的说明文字
          </Text>
        </Surface>
      ))}
      <Surface hairline="top" style={{ padding }}>
        <Text>hairline top</Text>
      </Surface>
      <Surface hairline="bottom" style={{ padding }}>
        <Text>hairline bottom</Text>
      </Surface>
      <View style={{ gap: padding, paddingTop: padding, backgroundColor: colors['overlay.scrim'] }}>
        <Surface level="elevated" radius="sheet" elevated style={{ padding, marginHorizontal: padding }}>
          <Text>elevated</Text>
        </Surface>
        <SheetSurface style={{ padding }}>
          <Text>sheet</Text>
        </SheetSurface>
      </View>
      <Skeleton width="40%" height={20} />
      <Skeleton width="100%" height={16} />
      <Skeleton width="80%" height={16} />
    </>
  );
}

export const surfaces: GallerySection = { title: 'Surfaces and skeletons', Content };
