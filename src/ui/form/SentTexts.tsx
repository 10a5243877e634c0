import { useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import type { ShownText } from '@/core/unsent';
import { useIsOnline } from '@/ui/hooks';
import { isOver } from '@/ui/state/describeError';
import { spacing } from '@/ui/theme';
import { WaitingText } from './WaitingText';

const AGAIN = '重新发送';
/** In points, for one card and a half: who sees half of one knows that there are more. */
const MOST_ROOM = 200;

interface SentTextsProps<Name extends string> {
  /** What `useField` of an outbox gives. */
  field: {
    sent: readonly (ShownText<Name> & { isUnderWay?: boolean })[];
    /** Missing while nothing can be sent. */
    again?(key: string): unknown;
    takeIn(key: string): unknown;
    putAway(key: string): unknown;
  };
  /** What to show of a text. */
  show(draft: ShownText<Name>['draft']): string;
  /** Why it has not got through, or why nobody knows. Left out where that is said elsewhere. */
  explain?(text: ShownText<Name>): string;
  /** For the same request once more, while nobody knows what has become of the first. */
  repeatLabel?: string;
}

/**
 * Stands above a field: what was sent from there and is on its way, or has not got through and waits for a press. Of many,
 * the newest are in sight, and leave room for what is written and read.
 */
export function SentTexts<Name extends string>({
  field,
  show,
  explain,
  repeatLabel = AGAIN,
}: SentTextsProps<Name>) {
  const { again } = field;
  const isOnline = useIsOnline();
  const list = useRef<ScrollView>(null);
  const height = useRef({ room: MOST_ROOM, cards: 0 });
  if (field.sent.length === 0) return null;

  const card = (text: (typeof field.sent)[number]) => {
    const { standing, isUnderWay, draft, known } = text;
    const { key } = draft;
    if (isUnderWay) return <WaitingText key={key} text={show(draft)} progress="发送中…" />;
    /** It was only put aside for another text. */
    const isNew = known === null && text.error === undefined;
    const againLabel = isNew ? '发送' : standing === 'sent' ? repeatLabel : AGAIN;
    const takeIn = { label: '放回输入框', onPress: () => field.takeIn(key) };
    return (
      <WaitingText
        key={key}
        text={show(draft)}
        caution={isNew || isOver(text.error, isOnline) ? undefined : explain?.(text)}
        actions={[
          ...(again ? [{ label: againLabel, onPress: () => again(key) }] : []),
          // What may have arrived must not be sent again as another text.
          ...(standing === 'above' ? [takeIn] : []),
          { label: '移除', onPress: () => field.putAway(key) },
        ]}
      />
    );
  };
  const showNewest = () => {
    const { room, cards } = height.current;
    // Heights are rounded: a single card would lose its upper edge.
    if (cards > room + 1) list.current?.scrollToEnd({ animated: false });
    else list.current?.scrollTo({ y: 0, animated: false });
  };
  return (
    <ScrollView
      ref={list}
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent: { layout } }) => {
        height.current.room = layout.height;
        showNewest();
      }}
      onContentSizeChange={(_, cards) => {
        const hasGrown = cards > height.current.cards;
        height.current.cards = cards;
        if (hasGrown) showNewest();
      }}
      style={styles.list}
      contentContainerStyle={styles.cards}
    >
      {field.sent.map(card)}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1, maxHeight: MOST_ROOM },
  cards: { gap: spacing[2] },
});
