import type { ReactNode } from 'react';
import { type AccessibilityRole, ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native';
import { Icon, type IconGlyph, Pressable44, Surface, Text } from '@/ui/primitives';
import { hitTarget, minHitTarget, useTheme } from '@/ui/theme';

interface ContentAction {
  accessibilityLabel?: string;
  accessibilityHint?: string;
  onPress: () => void;
  disabled?: boolean;
  testID?: string;
}

interface ContentRowActionButtonProps extends ContentAction {
  icon: IconGlyph;
  label: string;
  style?: StyleProp<ViewStyle>;
}

export function ContentRowActionButton({
  icon,
  label,
  accessibilityLabel = label,
  style,
  ...action
}: ContentRowActionButtonProps) {
  const { colors, components, spacing } = useTheme();
  return (
    <Pressable44 {...action} accessibilityLabel={accessibilityLabel} style={style}>
      <Surface
        radius="button"
        hairline="all"
        style={{
          flexGrow: 1,
          minHeight: Math.max(components.button.heightLg, minHitTarget),
          flexDirection: 'row',
          alignItems: 'center',
          justifyContent: 'center',
          gap: spacing[2],
          paddingHorizontal: spacing[3],
          backgroundColor: colors['quiet.fill'],
        }}
      >
        <Icon icon={icon} size={22} />
        <Text numberOfLines={1} style={{ flexShrink: 1 }}>
          {label}
        </Text>
      </Surface>
    </Pressable44>
  );
}

interface ContentIconActionButtonProps extends ContentAction {
  accessibilityLabel: string;
  accessibilityRole?: AccessibilityRole;
  icon?: IconGlyph;
  /** Shown instead of `icon`. */
  glyph?: ReactNode;
  /** The action is running. */
  busy?: boolean;
}

/** The same button without a label, for several in a row. */
export function ContentIconActionButton({
  icon,
  glyph,
  disabled = false,
  busy = false,
  ...action
}: ContentIconActionButtonProps) {
  const { colors } = useTheme();
  return (
    <Pressable44 {...action} disabled={disabled || busy} aria-busy={busy} visualSize={hitTarget.min}>
      <Surface
        radius="button"
        hairline="all"
        style={{
          width: hitTarget.min,
          height: hitTarget.min,
          alignItems: 'center',
          justifyContent: 'center',
          backgroundColor: colors['quiet.fill'],
        }}
      >
        {busy ? (
          <ActivityIndicator color={colors['text.secondary']} />
        ) : (
          (glyph ?? (icon ? <Icon icon={icon} size={22} tone={disabled ? 'tertiary' : 'primary'} /> : null))
        )}
      </Surface>
    </Pressable44>
  );
}
