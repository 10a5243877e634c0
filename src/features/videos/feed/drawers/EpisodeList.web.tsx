import { useLayoutEffect, useRef } from 'react';
import { FlatList, type FlatListProps, type ViewStyle } from 'react-native';
import type { ArchiveItem } from '@/core/contract/records/videos';
import { components } from '@/ui/theme';

const length = components.listItem.height;

/** In a browser the list of the phones measures itself wrongly where it is turned, as in a fullscreen video. */
export function EpisodeList({ data, ...props }: FlatListProps<ArchiveItem> & { data: ArchiveItem[] }) {
  const list = useRef<FlatList<ArchiveItem>>(null);
  const firstId = useRef(data[0]?.id);
  // What is in sight stays there when rows arrive above it.
  useLayoutEffect(() => {
    const added = data.findIndex(({ id }) => id === firstId.current);
    firstId.current = data[0]?.id;
    const node = list.current?.getScrollableNode() as HTMLElement | undefined;
    if (node && added > 0) node.scrollTop += added * length;
  }, [data]);
  return (
    <FlatList
      {...props}
      ref={list}
      data={data}
      style={{ overflowAnchor: 'none' } as ViewStyle}
      getItemLayout={(_, index) => ({ index, length, offset: index * length })}
    />
  );
}
