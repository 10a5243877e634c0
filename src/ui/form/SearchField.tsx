import { StyleSheet, TextInput, View } from 'react-native';
import { Icon, Pressable44 } from '@/ui/primitives';
import { CloseIcon, SearchIcon } from '@/ui/primitives/icons';
import { radius, spacing, useTheme } from '@/ui/theme';
import { useInputStyle } from './useInputStyle';

interface SearchFieldProps {
  value: string;
  /** Says what is searched, and stands in the field while it is empty. */
  placeholder: string;
  onChangeText: (text: string) => void;
  /** What the keyboard's search key does. */
  onSubmit?: () => void;
}

export function SearchField({ value, placeholder, onChangeText, onSubmit }: SearchFieldProps) {
  const { colors, dynamicType } = useTheme();
  const { base, placeholderColor } = useInputStyle('callout');
  return (
    <View style={[styles.field, { backgroundColor: colors['input.bg'] }]}>
      <Icon icon={SearchIcon} size={16} tone="tertiary" />
      <TextInput
        accessibilityLabel={placeholder}
        placeholder={placeholder}
        placeholderTextColor={placeholderColor}
        autoCapitalize="none"
        autoCorrect={false}
        maxFontSizeMultiplier={dynamicType.uiMaxScale}
        returnKeyType="search"
        value={value}
        onChangeText={onChangeText}
        onSubmitEditing={onSubmit}
        style={[base, styles.input]}
      />
      {value ? (
        <Pressable44 accessibilityLabel="清除搜索内容" visualSize={16} onPress={() => onChangeText('')}>
          <Icon icon={CloseIcon} size={16} tone="tertiary" />
        </Pressable44>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[2],
    minHeight: 36,
    marginHorizontal: spacing.pageMargin,
    paddingHorizontal: spacing[3],
    borderRadius: radius.search,
  },
  input: { flex: 1, minWidth: 0, paddingHorizontal: 0, paddingVertical: spacing[1] },
});
