import { View } from 'react-native';
import type { IconGlyph } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { IconTile, TILE } from './IconTile';

export interface MessageAction {
  key: string;
  label: string;
  accessibilityLabel?: string;
  icon: IconGlyph;
  busy?: boolean;
  onPress: () => void;
}

const MAX_COLUMNS = 5;
const GAP = spacing[2];
/** The border of the menu. */
const HAIRLINE = 1;

/** The width of a menu with `count` tiles, when `room` is available. */
export function gridWidth(count: number, room: number): number {
  const fitting = Math.floor((room - GAP) / (TILE.width + GAP));
  const columns = Math.max(1, Math.min(count, MAX_COLUMNS, fitting));
  return columns * (TILE.width + GAP) + GAP + 2 * HAIRLINE;
}

export function MessageActionGrid({ actions }: { actions: readonly MessageAction[] }) {
  return (
    <View testID="消息操作宫格" style={{ flexDirection: 'row', flexWrap: 'wrap', gap: GAP }}>
      {actions.map(({ key, ...action }) => (
        <IconTile key={key} testID={`消息操作-${key}`} {...action} />
      ))}
    </View>
  );
}
