import { StyleSheet, View } from 'react-native';
import { Pressable44, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { BookCover } from './BookCover';
import { type EbookShelfItem, ebookAvailabilityLabel } from './ebookShelf';

interface EbookCoverCardProps {
  item: EbookShelfItem;
  onPress: () => void;
}

export function EbookCoverCard({ item, onPress }: EbookCoverCardProps) {
  const { title, coverUrl } = item;
  const caption = ebookAvailabilityLabel(item);
  return (
    <Pressable44 accessibilityLabel={`${title}，${caption}`} onPress={onPress} style={styles.card}>
      <BookCover title={title} url={coverUrl} />
      <View>
        <Text role="callout" numberOfLines={2}>
          {title}
        </Text>
        <Text role="caption" tone="secondary" numberOfLines={2}>
          {caption}
        </Text>
      </View>
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing[2] },
});
