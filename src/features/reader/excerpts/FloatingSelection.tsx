import { useIsFocused } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { components, spacing } from '@/ui/theme';
import { useToastsAbove } from '@/ui/toastLayerStore';

interface FloatingSelectionProps {
  testID?: string;
  /** How far down the window a finger has selected last. */
  fingerY: number;
  /** Where it stands when that was far down. */
  top: number;
  children: ReactNode;
}

/**
 * What can be done with a selection. It stands away from the finger, and as near to the edge as it can: a long sentence
 * in large letters fills the page, and both its ends are still to be taken.
 */
export function FloatingSelection({ testID, fingerY, top, children }: FloatingSelectionProps) {
  const window = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  const isBelow = fingerY <= window.height / 2;
  // A toast may ask to press here once more. It keeps clear of a tab bar by itself.
  const foot = isBelow ? height + spacing[2] - components.tabBar.height : 0;
  useToastsAbove(Math.max(0, foot), useIsFocused());
  return (
    <View
      testID={testID}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.layer, isBelow ? { bottom: bottom + spacing[2] } : { top }]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
});
