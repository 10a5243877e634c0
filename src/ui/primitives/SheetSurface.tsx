import type { ViewProps } from 'react-native';
import { useTheme } from '../theme';
import { Surface } from './Surface';

/** The background of a sheet at the lower end of the screen. */
export function SheetSurface({ style, ...rest }: ViewProps) {
  const { radius } = useTheme();
  const corners = { borderTopLeftRadius: radius.sheet, borderTopRightRadius: radius.sheet };
  return <Surface level="elevated" elevated accessibilityViewIsModal {...rest} style={[corners, style]} />;
}
