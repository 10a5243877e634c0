import type { ReactElement, Ref } from 'react';
import type { FlatListProps } from 'react-native';
import type { OlderMessages } from './useThread';

/** Nearer to the newest message than this, the list follows what arrives. */
export const AT_NEWEST = 64;

export interface MessageListHandle {
  scrollToNewest(): void;
}

/** What the messages are drawn from, whichever way the list stands. */
export interface MessageListProps<Message> extends Pick<FlatListProps<Message>, 'onViewableItemsChanged'> {
  ref?: Ref<MessageListHandle>;
  /** Oldest first. */
  messages: readonly Message[];
  older: OlderMessages;
  onOlder: () => void;
  /** The newest message is still being written. */
  isGrowing?: boolean;
  renderMessage: (message: Message) => ReactElement;
}

export interface ArrivalWords<Message> {
  /** What is said of a message when it arrives; null for one's own. */
  spokenOf: (message: Message) => string | null;
  /** Nothing is said of a message before that. */
  isWhole?: (message: Message) => boolean;
}
