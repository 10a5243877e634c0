import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Scrim, SheetSurface } from '@/ui/primitives';
import { OverlayModal } from '@/ui/sheets/OverlayModal';
import { spacing, useTheme } from '@/ui/theme';
import { DrawerHeader } from './DrawerHeader';
import { useDrawerMotion } from './useDrawerMotion';

/** A sheet that is let go further down than this share of its height closes. */
const CLOSING_SHARE = 1 / 3;
/** So does one that is thrown down, in points a second. */
const THROW_SPEED = 500;
/** Less than what makes a list begin to scroll. */
const PULL_START = 7;

export interface BottomSheetProps {
  visible: boolean;
  title: string;
  onClose: () => void;
  action?: ReactNode;
  /** Whether a pull on the content moves the sheet: a list that is scrolled wants it for itself. */
  contentPulls?: boolean;
  children: ReactNode;
}

export function BottomSheet({
  visible,
  title,
  onClose,
  action,
  contentPulls = true,
  children,
}: BottomSheetProps) {
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { isPresent, openness, drawerStyle, scrimStyle, setLength, pull, letGo } = useDrawerMotion({
    visible,
    onClose,
    axis: 'y',
  });
  if (!isPresent) return null;

  const pullDown = () =>
    Gesture.Pan()
      .activeOffsetY(PULL_START)
      .failOffsetY(-PULL_START)
      .failOffsetX([-PULL_START, PULL_START])
      .onUpdate(({ translationY }) => pull(translationY))
      .onEnd(({ velocityY }, isDone) => {
        const isFarDown = openness.get() < 1 - CLOSING_SHARE;
        letGo(isDone && (velocityY > THROW_SPEED || (isFarDown && velocityY > -THROW_SPEED)));
      });

  return (
    <OverlayModal accessibilityLabel={title} visible transparent onRequestClose={onClose}>
      <GestureHandlerRootView style={styles.screen}>
        <Animated.View style={[StyleSheet.absoluteFill, scrimStyle]}>
          <Scrim accessibilityLabel={`关闭${title}`} onPress={onClose} />
        </Animated.View>
        <Animated.View
          style={drawerStyle}
          onLayout={({ nativeEvent }) => setLength(nativeEvent.layout.height)}
        >
          <SheetSurface style={{ paddingBottom: bottom }}>
            <GestureDetector gesture={pullDown()}>
              <View>
                <View style={[styles.grip, { backgroundColor: colors['text.tertiary'] }]} />
                <DrawerHeader title={title} action={action} />
              </View>
            </GestureDetector>
            <GestureDetector gesture={pullDown().enabled(contentPulls)}>
              <View>{children}</View>
            </GestureDetector>
          </SheetSurface>
        </Animated.View>
      </GestureHandlerRootView>
    </OverlayModal>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  grip: { alignSelf: 'center', width: 32, height: 4, borderRadius: 2, marginTop: spacing[2] },
});
