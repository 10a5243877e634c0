import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { CheckIcon } from '@/ui/primitives/icons';
import { OverlayModal } from '@/ui/sheets/OverlayModal';
import { WindowTitle } from '@/ui/sheets/WindowTitle';
import { minHitTarget, useTheme } from '@/ui/theme';
import type { ReaderChoice } from './readerChoices';

export const READER_CHOICE_CANCEL_LABEL = '取消';

export interface ReaderChoiceRequest<Value extends string | number = string | number> {
  title: string;
  choices: readonly ReaderChoice<Value>[];
  current: Value;
  onSelect: (value: Value) => void;
}

/** Opens a sheet with the options of a setting. The calling component has to render `element`. */
export function useReaderChoicePresenter() {
  const [request, setRequest] = useState<ReaderChoiceRequest | null>(null);
  return {
    present<Value extends string | number>(next: ReaderChoiceRequest<Value>) {
      setRequest(next as unknown as ReaderChoiceRequest);
    },
    element: <ReaderChoiceSheet request={request} onDismiss={() => setRequest(null)} />,
  };
}

interface ReaderChoiceSheetProps {
  request: ReaderChoiceRequest | null;
  onDismiss: () => void;
}

export function ReaderChoiceSheet({ request, onDismiss }: ReaderChoiceSheetProps) {
  const { colors, components, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  if (!request) return null;
  const { title, choices, current, onSelect } = request;
  const rowHeight = Math.max(components.listItem.height, minHitTarget);
  return (
    <OverlayModal
      testID="reader-choice-modal"
      accessibilityLabel={title}
      visible
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      toastBottomOffset={rowHeight + spacing[3]}
      onRequestClose={onDismiss}
    >
      <View style={styles.screen}>
        <Pressable
          testID="reader-choice-scrim"
          accessible={false}
          accessibilityLabel={`关闭${title}选项`}
          onPress={onDismiss}
          style={[StyleSheet.absoluteFill, { backgroundColor: colors['overlay.scrim'] }]}
        />
        <View
          style={[
            styles.frame,
            {
              marginHorizontal: spacing.pageMargin,
              marginTop: spacing[10],
              marginBottom: bottom + spacing[3],
            },
          ]}
        >
          <Surface
            testID="reader-choice-sheet"
            level="elevated"
            radius="sheet"
            hairline="all"
            elevated
            accessibilityViewIsModal
            onAccessibilityEscape={onDismiss}
            style={styles.sheet}
          >
            <WindowTitle
              role="headline"
              style={{ paddingHorizontal: spacing.cardPadding, paddingVertical: spacing[3] }}
            >
              {title}
            </WindowTitle>
            <ScrollView
              testID="reader-choice-scroll"
              style={styles.list}
              alwaysBounceVertical={false}
              nestedScrollEnabled
            >
              {choices.map(({ value, label }) => {
                const isCurrent = value === current;
                return (
                  <Pressable44
                    key={value}
                    testID={`reader-choice-option-${value}`}
                    accessibilityLabel={label}
                    aria-selected={isCurrent}
                    onPress={() => {
                      onDismiss();
                      onSelect(value);
                    }}
                  >
                    <View
                      style={[
                        styles.row,
                        {
                          minHeight: rowHeight,
                          gap: spacing[2],
                          paddingHorizontal: spacing.cardPadding,
                          paddingVertical: spacing[2],
                        },
                      ]}
                    >
                      <Text role="callout" tone={isCurrent ? 'link' : 'primary'} style={styles.label}>
                        {label}
                      </Text>
                      {isCurrent ? <Icon icon={CheckIcon} size={22} tone="link" /> : null}
                    </View>
                  </Pressable44>
                );
              })}
            </ScrollView>
            <Pressable44
              testID="reader-choice-cancel"
              accessibilityLabel={READER_CHOICE_CANCEL_LABEL}
              onPress={onDismiss}
            >
              <Surface
                level="surface"
                hairline="top"
                style={{ minHeight: rowHeight, justifyContent: 'center', padding: spacing[2] }}
              >
                <Text role="callout" tone="secondary" align="center">
                  {READER_CHOICE_CANCEL_LABEL}
                </Text>
              </Surface>
            </Pressable44>
          </Surface>
        </View>
      </View>
    </OverlayModal>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  frame: { flexShrink: 1 },
  sheet: { flexShrink: 1, overflow: 'hidden' },
  list: { flexGrow: 0, flexShrink: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  label: { flex: 1 },
});
