import type { ReactNode } from 'react';
import { View } from 'react-native';
import { QueryStatus, type StateTexts } from './QueryStatus';
import { RefreshNotice } from './RefreshNotice';
import type { ServerQuery } from './serverQuery';
import { useRefetchWhenVisible } from './useRefetchWhenVisible';

type ServerViewProps<Data> = Omit<StateTexts, 'empty'> & {
  query: ServerQuery<Data>;
  children: (data: Data) => ReactNode;
} & (
    | {
        /** Whether a response contains nothing to show. The text of `empty` is shown then. */
        isEmpty: (data: Data) => boolean;
        empty: StateTexts['empty'];
      }
    | { isEmpty?: undefined; empty?: undefined }
  );

/**
 * The body of a screen that shows one record of the server, or says why it is missing. Put the header with the back
 * button above it, so that they are shown in every state.
 */
export function ServerView<Data>({ query, isEmpty, children, ...words }: ServerViewProps<Data>) {
  useRefetchWhenVisible(query);
  const { data } = query;
  const isReady = data !== undefined && !isEmpty?.(data);
  // Kept apart from `query`, which is a new object in every render: the content would render again each time.
  const content = isReady ? <View style={{ flex: 1 }}>{children(data)}</View> : null;
  return (
    <View style={{ flex: 1 }}>
      {content ?? <QueryStatus {...words} query={query} />}
      <RefreshNotice query={query} offlineLabel={words.offline?.notice} />
    </View>
  );
}
