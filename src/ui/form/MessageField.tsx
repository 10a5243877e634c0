import type { Ref } from 'react';
import { StyleSheet, TextInput, type TextInputProps } from 'react-native';
import { Surface } from '@/ui/primitives';
import { components, dynamicType, spacing } from '@/ui/theme';
import { growsWithText } from './growsWithText';
import { useInputStyle } from './useInputStyle';

interface MessageFieldProps
  extends Pick<TextInputProps, 'placeholder' | 'editable' | 'value' | 'onChangeText'> {
  ref?: Ref<TextInput>;
  label: string;
}

/** For what is sent at once. It fills a row beside its button, and grows from one line to a few. */
export function MessageField({ label, ...input }: MessageFieldProps) {
  const { base, placeholderColor } = useInputStyle();
  return (
    <Surface level="surface" radius="input" hairline="all" style={styles.frame}>
      <TextInput
        {...input}
        multiline
        accessibilityLabel={label}
        placeholderTextColor={placeholderColor}
        maxFontSizeMultiplier={dynamicType.uiMaxScale}
        style={[base, growsWithText, styles.field]}
      />
    </Surface>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, minWidth: 0 },
  field: {
    // With the hairline as high as the button.
    minHeight: components.input.height - 2,
    maxHeight: 120,
    paddingVertical: spacing[2] + 1,
    textAlignVertical: 'center',
  },
});
