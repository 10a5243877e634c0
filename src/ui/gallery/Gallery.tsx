import { ScrollView, View } from 'react-native';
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

/** Shows all sections, each in the light and in the dark colour scheme. */
export const Gallery = ({ sections }: { sections: GallerySection[] }) => (
  <SafeAreaView style={{ flex: 1 }}>
    <ScrollView>
      <View style={{ padding: spacing.pageMargin }}>
        <TextScale />
      </View>
      {sections.map((section) =>
        SCHEMES.map((scheme) => (
          <ThemeScope key={`${section.title} ${scheme}`} scheme={scheme}>
            <Panel {...section} />
          </ThemeScope>
        )),
      )}
    </ScrollView>
  </SafeAreaView>
);
