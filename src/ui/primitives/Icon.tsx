import type { ComponentType } from 'react';
import type { SvgProps } from 'react-native-svg';
import { type ColorTokenName, iconography, useTheme } from '../theme';

type GlyphProps = SvgProps & { size?: number };

/** An icon of the outline set. All are in `icons.ts`. */
export type IconGlyph = ComponentType<GlyphProps>;

const TONES = {
  primary: 'text.primary',
  secondary: 'text.secondary',
  tertiary: 'text.tertiary',
  inverse: 'text.inverse',
  link: 'link',
  danger: 'danger.icon',
  playing: 'accent.playing',
  warn: 'accent.warn.ink',
  ai: 'accent.ai.ink',
  tabActive: 'tabbar.active',
  tabInactive: 'tabbar.inactive',
} as const satisfies Record<string, ColorTokenName>;

export type IconTone = keyof typeof TONES;

export interface IconProps extends Omit<GlyphProps, 'color'> {
  icon: IconGlyph;
  tone?: IconTone;
  /** Replaces the tone's colour. */
  color?: string;
  filled?: boolean;
}

export function Icon({
  icon: Glyph,
  size = 24,
  tone = 'primary',
  color,
  filled = false,
  style,
  ...rest
}: IconProps) {
  const { colors } = useTheme();
  const stroke = color ?? colors[TONES[tone]];
  return (
    <Glyph
      size={size}
      color={stroke}
      strokeWidth={iconography.stroke}
      fill={filled ? stroke : 'none'}
      // In a browser, long text beside the icon would shrink it.
      style={[{ flexShrink: 0 }, style]}
      {...rest}
    />
  );
}
