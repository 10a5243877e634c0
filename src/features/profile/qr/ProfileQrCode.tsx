import type { Ref } from 'react';
import Svg, { Path, Rect } from 'react-native-svg';
import { lightTheme } from '@/ui/theme';
import { qrPath } from './qrPath';

interface ProfileQrCodeProps {
  value: string;
  width: number;
  /** The rendered code, whose `toDataURL` returns it as PNG. */
  ref?: Ref<Svg>;
}

/** Dark on light in the dark theme too, because many phones cannot read inverted codes. */
export function ProfileQrCode({ value, width, ref }: ProfileQrCodeProps) {
  const { size, path } = qrPath(value);
  const ink = lightTheme.colors['primary.fill'];
  return (
    <Svg ref={ref} testID="profile-qr-code" width={width} height={width} viewBox={`0 0 ${size} ${size}`}>
      <Rect width={size} height={size} fill={lightTheme.colors['bg.canvas']} />
      {/* The thin outline closes the gaps between the squares. */}
      <Path d={path} fill={ink} stroke={ink} strokeWidth={0.04} />
    </Svg>
  );
}
