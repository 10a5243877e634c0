import Svg, { Path } from 'react-native-svg';
import { iconography, useTheme } from '../../theme';

export interface BrandIconProps {
  size?: number;
  color?: string;
  strokeWidth?: number;
  testID?: string;
}

/** The logo of an external service, in the style of the app's icons. */
export function OutlineMark({
  d,
  size = 24,
  color,
  strokeWidth = iconography.stroke,
  testID,
}: BrandIconProps & { d: string }) {
  const { colors } = useTheme();
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" testID={testID}>
      <Path
        d={d}
        fill="none"
        stroke={color ?? colors['text.primary']}
        strokeWidth={strokeWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
