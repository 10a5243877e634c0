import { StyleSheet, View } from 'react-native';
import { Pressable44, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

interface DangerRowProps {
  label: string;
  onPress: () => void;
  last?: boolean;
}

/** A destructive action on its own, such as signing out. */
export function DangerRow({ label, onPress, last = true }: DangerRowProps) {
  const { colors, components } = useTheme();
  return (
    <Pressable44 accessibilityLabel={label} onPress={onPress}>
      <View
        style={[
          styles.row,
          { minHeight: components.listItem.height, borderBottomColor: colors['border.hairline'] },
          !last && styles.divided,
        ]}
      >
        <Text role="body" tone="danger">
          {label}
        </Text>
      </View>
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  row: { alignItems: 'center', justifyContent: 'center' },
  divided: { borderBottomWidth: 1 },
});
