import { FlatList, type FlatListProps } from 'react-native';
import { components } from '@/ui/theme';
import type { ArchiveItem } from '../../archive/archive';

const length = components.listItem.height;

/** In a browser the list of the phones measures itself wrongly where it is turned, as in a fullscreen video. */
export const EpisodeList = (props: FlatListProps<ArchiveItem>) => (
  <FlatList {...props} getItemLayout={(_, index) => ({ index, length, offset: index * length })} />
);
