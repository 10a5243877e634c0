import type { ReactNode } from 'react';
import { View } from 'react-native';
import { QueryStatus, type StateWords } from './QueryStatus';
import { RefreshNotice } from './RefreshNotice';
import type { ServerQuery } from './serverQuery';
import { useRefetchWhenVisible } from './useRefetchWhenVisible';

interface ServerViewProps<Data> extends StateWords {
  query: ServerQuery<Data>;
  /** Whether an answer says that there is nothing to show. */
  isEmpty?: (data: Data) => boolean;
  children: (data: Data) => ReactNode;
}

/**
 * The body of a screen that shows one record of the server: the record, or why it is not there. Header and back
 * button belong above it, where they stay in every state.
 */
export function ServerView<Data>({ query, isEmpty, children, ...words }: ServerViewProps<Data>) {
  useRefetchWhenVisible(query);
  const { data } = query;
  const isReady = data !== undefined && !isEmpty?.(data);
  return (
    <View style={{ flex: 1 }}>
      {isReady ? <View style={{ flex: 1 }}>{children(data)}</View> : <QueryStatus {...words} query={query} />}
      <RefreshNotice query={query} offlineLabel={words.offline?.notice} />
    </View>
  );
}
