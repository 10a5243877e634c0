import { useEffect, useRef, useState } from 'react';
import { InvisibleAnnouncement } from '@/ui/InvisibleAnnouncement';
import { findNewMessages } from './findNewMessages';
import type { AnnouncementProps } from './messageListProps';

interface NewMessageAnnouncerProps<Message> extends AnnouncementProps<Message> {
  messages: readonly Message[];
}

const ALWAYS = () => true;

/** Announces new messages while a conversation is open. */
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
  return <InvisibleAnnouncement words={words} onEnd={() => setWords('')} />;
}
