import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Text } from '@/ui/primitives';
import { findNewMessages } from './findNewMessages';
import type { ArrivalWords } from './messageListProps';

/** Long enough for the announcement. If the text stayed, a screen reader would find the message twice. */
const STAYS_MS = 2000;

interface ArrivalsProps<Message> extends ArrivalWords<Message> {
  messages: readonly Message[];
}

const ALWAYS = () => true;

/** Announces new messages while a conversation is open. Its text is invisible. */
export function NewMessageAnnouncer<Message extends { id: string }>({
  messages,
  spokenOf,
  isWhole = ALWAYS,
}: ArrivalsProps<Message>) {
  const known = useRef(new Set<string>());
  const [words, setWords] = useState('');
  useEffect(() => {
    const arrived = findNewMessages(messages, known.current, isWhole).map(spokenOf).filter(Boolean);
    if (arrived.length > 0) setWords(arrived.join('\n'));
  }, [messages, spokenOf, isWhole]);
  useEffect(() => {
    if (!words) return;
    const timer = setTimeout(() => setWords(''), STAYS_MS);
    return () => clearTimeout(timer);
  }, [words]);
  return (
    <Text accessibilityLiveRegion="polite" numberOfLines={1} style={styles.unseen}>
      {words}
    </Text>
  );
}

const styles = StyleSheet.create({
  unseen: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', color: 'transparent' },
});
