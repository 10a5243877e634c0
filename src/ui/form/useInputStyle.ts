import type { TextStyle } from 'react-native';
import { useFontScale } from '@/ui/hooks';
import { scaledType } from '@/ui/primitives/scaledType';
import { type TypographyRole, useTheme } from '@/ui/theme';

interface InputStyle {
  base: TextStyle;
  placeholderColor: string;
}

/** The common look of all text fields. Styles for a single field come after `base`. */
export function useInputStyle(role: TypographyRole = 'body'): InputStyle {
  const { colors, dynamicType, radius, spacing, typography } = useTheme();
  const { fontSize } = scaledType(typography(role), useFontScale(), dynamicType.uiMaxScale);
  return {
    base: {
      fontSize,
      color: colors['text.primary'],
      backgroundColor: colors['input.bg'],
      borderRadius: radius.input,
      paddingHorizontal: spacing[3],
    },
    placeholderColor: colors['input.placeholder'],
  };
}
