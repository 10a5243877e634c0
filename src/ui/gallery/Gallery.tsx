import { ScrollView, useWindowDimensions, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { Text } from '@/ui/primitives';
import { type Scheme, spacing, ThemeScope, useTheme } from '@/ui/theme';
import type { GallerySection } from './section';
import { TextScale } from './TextScale';

function Panel({ title, Content }: GallerySection) {
  const { colors, scheme } = useTheme();
  return (
    <View
      testID={`gallery-${title}-${scheme}`}
      style={{
        flex: 1,
        gap: spacing[4],
        padding: spacing.pageMargin,
        backgroundColor: colors['bg.canvas'],
      }}
    >
      <Text role="title1">{title}</Text>
      <Content />
    </View>
  );
}

const SCHEMES: Scheme[] = ['light', 'dark'];

/** The whole design at once, in both schemes: under each other on a phone, side by side where there is room. */
export function Gallery({ sections }: { sections: GallerySection[] }) {
  const { width } = useWindowDimensions();
  return (
    <SafeAreaView style={{ flex: 1 }}>
      <ScrollView>
        <View style={{ padding: spacing.pageMargin }}>
          <TextScale />
        </View>
        {sections.map((section) => (
          <View key={section.title} style={{ flexDirection: width >= 720 ? 'row' : 'column' }}>
            {SCHEMES.map((scheme) => (
              <ThemeScope key={scheme} scheme={scheme}>
                <Panel {...section} />
              </ThemeScope>
            ))}
          </View>
        ))}
      </ScrollView>
    </SafeAreaView>
  );
}
