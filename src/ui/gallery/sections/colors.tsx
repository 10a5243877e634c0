import { View } from 'react-native';
import { useFontScale } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { type ColorTokenName, colorLight, useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

const names = Object.keys(colorLight) as ColorTokenName[];

function Content() {
  const { colors, radius, spacing } = useTheme();
  const width = useFontScale() > 1.3 ? '100%' : '50%';
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing[2] }}>
      {names.map((name) => (
        <View key={name} style={{ width, flexDirection: 'row', alignItems: 'center', gap: spacing[2] }}>
          <View
            style={{
              width: 28,
              height: 28,
              borderRadius: radius.chip,
              borderWidth: 1,
              borderColor: colors['border.hairline'],
              backgroundColor: colors[name],
            }}
          />
          <Text role="micro" style={{ flex: 1 }}>
            {name}
          </Text>
        </View>
      ))}
    </View>
  );
}

export const colors: GallerySection = { title: 'Colours', Content };
