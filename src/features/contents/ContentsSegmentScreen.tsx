import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ConversationHeader } from '@/shell/conversation';
import { SearchField } from '@/ui/form';
import type { Search } from '@/ui/form/useSearch';
import { useKeyboardOverlap } from '@/ui/hooks';
import { spacing, useTheme } from '@/ui/theme';
import { ContentsSegmentBar } from './ContentsSegmentBar';
import type { ContentsSegmentKey } from './segments';

interface ContentsSegmentScreenProps {
  segment: ContentsSegmentKey;
  /** Missing while there is nothing to search. */
  search?: Search;
  placeholder?: string;
  /** Shown between the search field and the list. */
  chips?: ReactNode;
  children: ReactNode;
}

/** The frame around each list of the contents tab. */
export function ContentsSegmentScreen({
  segment,
  search,
  placeholder = '',
  chips,
  children,
}: ContentsSegmentScreenProps) {
  const { colors } = useTheme();
  const { attach, overlap } = useKeyboardOverlap();
  return (
    <View ref={attach} style={{ flex: 1, backgroundColor: colors['bg.canvas'] }}>
      <ConversationHeader title="内容" />
      <ContentsSegmentBar active={segment} />
      {search ? (
        <View style={styles.tools}>
          <SearchField
            value={search.text}
            placeholder={placeholder}
            onChangeText={search.change}
            onSubmit={search.submit}
          />
          {chips}
        </View>
      ) : null}
      <View style={{ flex: 1, paddingBottom: overlap }}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  tools: { gap: spacing[3], paddingVertical: spacing[3] },
});
