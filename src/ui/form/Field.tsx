import type { Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { useFontScale } from '@/ui/hooks';
import { Surface } from '@/ui/primitives';
import { scaledType } from '@/ui/primitives/scaledType';
import { useTheme } from '@/ui/theme';
import { type FieldPreset, OPAQUE_CODE_FIELD } from './fieldPresets';

interface FieldProps {
  ref?: Ref<TextInput>;
  label: string;
  value: string;
  onChangeText: (text: string) => void;
  preset?: FieldPreset;
  /** What the keyboard's submit key does. */
  onSubmit?: () => void;
  returnKeyType?: TextInputProps['returnKeyType'];
}

export function Field({
  ref,
  label,
  value,
  onChangeText,
  preset = OPAQUE_CODE_FIELD,
  onSubmit,
  returnKeyType = onSubmit && 'done',
}: FieldProps) {
  const { colors, components, dynamicType, radius, spacing, typography } = useTheme();
  const { lineHeight: _, ...type } = scaledType(typography('body'), useFontScale(), dynamicType.uiMaxScale);
  return (
    <Surface level="surface" radius="input" hairline="all">
      <TextInput
        {...preset}
        ref={ref}
        accessibilityLabel={label}
        placeholder={label}
        placeholderTextColor={colors['input.placeholder']}
        autoCorrect={false}
        maxFontSizeMultiplier={dynamicType.uiMaxScale}
        value={value}
        onChangeText={onChangeText}
        onSubmitEditing={onSubmit}
        returnKeyType={returnKeyType}
        // The keyboard stays while the next field takes over.
        submitBehavior={returnKeyType === 'next' ? 'submit' : 'blurAndSubmit'}
        style={[
          type,
          {
            height: components.input.height,
            paddingHorizontal: spacing[3],
            borderRadius: radius.input,
            color: colors['text.primary'],
          },
        ]}
      />
    </Surface>
  );
}
