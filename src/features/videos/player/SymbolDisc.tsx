import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { type ColorTokenName, useTheme } from '@/ui/theme';

interface SymbolDiscProps {
  size: number;
  fill?: ColorTokenName;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
}

/** A dark disc behind a symbol on a video, because the video may have the symbol's colour. */
export function SymbolDisc({ size, fill = 'quiet.fill', style, testID, children }: SymbolDiscProps) {
  const { colors } = useTheme();
  return (
    <View
      testID={testID}
      style={[
        {
          width: size,
          height: size,
          borderRadius: size / 2,
          alignItems: 'center',
          justifyContent: 'center',
          backgroundColor: colors[fill],
        },
        style,
      ]}
    >
      {children}
    </View>
  );
}
