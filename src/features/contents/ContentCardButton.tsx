import type { ReactNode } from 'react';
import {
  Icon,
  type IconGlyph,
  type IconTone,
  Pressable44,
  Surface,
  type SurfaceLevel,
  Text,
} from '@/ui/primitives';
import { minHitTarget, useTheme } from '@/ui/theme';

interface ContentCardButtonProps {
  icon: IconGlyph;
  tone?: IconTone;
  level?: SurfaceLevel;
  label: string;
  accessibilityLabel?: string;
  /** Shown at the end of the card. */
  end?: ReactNode;
  onPress: () => void;
}

/** Leads from a text to its comments, or to the assistant. */
export function ContentCardButton({
  icon,
  tone,
  level = 'surface',
  label,
  accessibilityLabel = label,
  end,
  onPress,
}: ContentCardButtonProps) {
  const { spacing } = useTheme();
  return (
    <Pressable44 accessibilityLabel={accessibilityLabel} onPress={onPress}>
      <Surface
        level={level}
        radius="card"
        style={{
          minHeight: minHitTarget,
          flexDirection: 'row',
          alignItems: 'center',
          gap: spacing[3],
          padding: spacing.cardPadding,
        }}
      >
        <Icon icon={icon} size={22} tone={tone} />
        <Text numberOfLines={2} style={{ flex: 1 }}>
          {label}
        </Text>
        {end}
      </Surface>
    </Pressable44>
  );
}
