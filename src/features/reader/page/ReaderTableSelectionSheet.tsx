import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView, ScrollView } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, Pressable44, Scrim, Surface, Text } from '@/ui/primitives';
import { CloseIcon } from '@/ui/primitives/icons';
import { OverlayModal } from '@/ui/sheets/OverlayModal';
import { WindowTitle } from '@/ui/sheets/WindowTitle';
import { useTheme } from '@/ui/theme';
import { READER_TABLE_SELECTION_HINT, READER_TABLE_SELECTION_TITLE } from '../blocks/tableTexts';
import type { ReaderSelectionController } from '../excerpts/useReaderSelectionController';
import { ReaderTableText } from '../text/ReaderTableText';
import type { ReaderTable } from './ReaderPageView';

interface ReaderTableSelectionSheetProps {
  table: ReaderTable | null;
  selectionColor: string;
  selection: ReaderSelectionController;
  onClose: () => void;
}

const CLOSE_LABEL = `关闭${READER_TABLE_SELECTION_TITLE}`;

/** Shows the text of a table, where the user can copy it and save excerpts. Its grid does not support selections. */
export function ReaderTableSelectionSheet({
  table,
  selectionColor,
  selection,
  onClose,
}: ReaderTableSelectionSheetProps) {
  const { colors, spacing, typography } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { selectionActive } = selection;
  /** Toasts are shown above the toolbar, because they may ask the user to press it again. */
  const [barHeight, setBarHeight] = useState(0);
  const hadSelection = useRef(false);
  const closeWhenDone = useEffectEvent(() => {
    const isDone = table !== null && hadSelection.current && !selectionActive;
    hadSelection.current = table !== null && selectionActive;
    if (isDone) onClose();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the sheet closes when a selection has ended
  useEffect(() => closeWhenDone(), [selectionActive, table]);

  if (!table) return null;
  return (
    <OverlayModal
      visible
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      accessibilityLabel={READER_TABLE_SELECTION_TITLE}
      toastBottomOffset={selectionActive ? barHeight + spacing[3] : undefined}
      onRequestClose={onClose}
    >
      <GestureHandlerRootView style={styles.screen}>
        <Scrim accessibilityLabel={CLOSE_LABEL} onPress={onClose} />
        <Surface
          level="elevated"
          radius="sheet"
          hairline="all"
          elevated
          accessibilityViewIsModal
          onAccessibilityEscape={onClose}
          style={[
            styles.sheet,
            {
              marginTop: spacing[10],
              marginHorizontal: spacing.pageMargin,
              marginBottom: bottom + spacing[3],
            },
          ]}
        >
          <View
            style={[
              styles.header,
              {
                gap: spacing[2],
                paddingLeft: spacing.cardPadding,
                paddingRight: spacing[2],
                paddingVertical: spacing[2],
              },
            ]}
          >
            <View style={styles.title}>
              <WindowTitle role="headline">{READER_TABLE_SELECTION_TITLE}</WindowTitle>
              <Text role="micro" tone="secondary">
                {READER_TABLE_SELECTION_HINT}
              </Text>
            </View>
            <Pressable44 accessibilityLabel={CLOSE_LABEL} visualSize={44} onPress={onClose}>
              <Icon icon={CloseIcon} size={22} tone="secondary" />
            </Pressable44>
          </View>
          <ScrollView
            alwaysBounceVertical={false}
            style={styles.text}
            contentContainerStyle={{ paddingHorizontal: spacing.cardPadding, paddingBottom: spacing[3] }}
          >
            <ReaderTableText
              key={selection.selectionEpoch}
              rows={table.rows}
              sourceScalarStart={table.sourceScalarStart}
              textStyle={{ ...typography('body'), color: colors['text.primary'] }}
              selectionColor={selectionColor}
              onSelect={selection.select}
              onCopyParagraph={selection.copyExact}
              onSaveParagraph={selection.canSaveExcerpt ? selection.saveExact : undefined}
            />
          </ScrollView>
          {selection.overlay ? (
            <View
              onLayout={({ nativeEvent }) => setBarHeight(nativeEvent.layout.height)}
              style={{ paddingBottom: spacing[3] }}
            >
              {selection.overlay}
            </View>
          ) : null}
        </Surface>
      </GestureHandlerRootView>
    </OverlayModal>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  sheet: { flexShrink: 1, overflow: 'hidden' },
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
  text: { flexGrow: 0, flexShrink: 1 },
});
