import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Text } from '@/ui/primitives';
import { findNewMessages } from './findNewMessages';
import type { AnnouncementProps } from './messageListProps';

/** Long enough for the announcement. If the text stayed, a screen reader would find the message twice. */
const ANNOUNCEMENT_MS = 2000;

interface NewMessageAnnouncerProps<Message> extends AnnouncementProps<Message> {
  messages: readonly Message[];
}

const ALWAYS = () => true;

/** Announces new messages while a conversation is open. Its text is invisible. */
export function NewMessageAnnouncer<Message extends { id: string }>({
  messages,
  announcementOf,
  isComplete = ALWAYS,
}: NewMessageAnnouncerProps<Message>) {
  const knownIds = useRef(new Set<string>());
  const [words, setWords] = useState('');
  useEffect(() => {
    const arrived = findNewMessages(messages, knownIds.current, isComplete)
      .map(announcementOf)
      .filter(Boolean);
    if (arrived.length > 0) setWords(arrived.join('\n'));
  }, [messages, announcementOf, isComplete]);
  useEffect(() => {
    if (!words) return;
    const timer = setTimeout(() => setWords(''), ANNOUNCEMENT_MS);
    return () => clearTimeout(timer);
  }, [words]);
  return (
    <Text accessibilityLiveRegion="polite" numberOfLines={1} style={styles.invisible}>
      {words}
    </Text>
  );
}

const styles = StyleSheet.create({
  invisible: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', color: 'transparent' },
});
