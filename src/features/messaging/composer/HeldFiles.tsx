import { View } from 'react-native';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { TrashIcon } from '@/ui/primitives/icons';
import { spacing } from '@/ui/theme';

/** The files of a message that was not sent before the app ended: only the server still has them. */
export function HeldFiles({ count, onRemove }: { count: number; onRemove: () => void }) {
  if (count === 0) return null;
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[2] }}>
      <Text role="caption" tone="secondary">
        {`待发送附件 ${count}`}
      </Text>
      <Pressable44 visualSize={ICON_SIZE} accessibilityLabel="移除待发送附件" onPress={onRemove}>
        <Icon icon={TrashIcon} size={ICON_SIZE} tone="secondary" />
      </Pressable44>
    </View>
  );
}

const ICON_SIZE = 20;
