import { StyleSheet, View } from 'react-native';
import { Pressable44, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { ROW_DIVIDER } from './SettingsGroup';

interface DangerRowProps {
  label: string;
  onPress: () => void;
}

/** A destructive action on its own, such as signing out. */
export function DangerRow({ label, onPress }: DangerRowProps) {
  const { colors, components } = useTheme();
  return (
    <Pressable44 accessibilityLabel={label} onPress={onPress}>
      <View
        style={[
          styles.row,
          { minHeight: components.listItem.height, borderBottomColor: colors['border.hairline'] },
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
  row: { alignItems: 'center', justifyContent: 'center', borderBottomWidth: ROW_DIVIDER },
});
