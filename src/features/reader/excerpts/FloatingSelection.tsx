import { useIsFocused } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { components, spacing } from '@/ui/theme';
import { useToastsAbove } from '@/ui/toastLayerStore';

interface FloatingSelectionProps {
  testID?: string;
  /** The y position in the window of the last touch that changed the selection. */
  fingerY: number;
  /** The top of the toolbar when that touch was in the lower half. */
  top: number;
  children: ReactNode;
}

/**
 * Shows the toolbar of a selection away from the finger and close to the edge of the screen. A long sentence in large
 * text fills the page, and both of its ends have to stay within reach.
 */
export function FloatingSelection({ testID, fingerY, top, children }: FloatingSelectionProps) {
  const window = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  const isBelow = fingerY <= window.height / 2;
  // Show toasts above the toolbar, because they may ask the user to press it again. Toasts keep clear of a tab bar by
  // themselves.
  const toastOffset = isBelow ? height + spacing[2] - components.tabBar.height : 0;
  useToastsAbove(Math.max(0, toastOffset), useIsFocused());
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
