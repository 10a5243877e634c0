import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useKeyboardOverlap } from '@/ui/hooks';
import { Scrim, SheetSurface } from '@/ui/primitives';
import { spacing, useTheme } from '@/ui/theme';
import { DrawerHeader } from './DrawerHeader';
import { OverlayModal } from './OverlayModal';
import { pullsDown } from './pullsDown';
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
  /** Stands at the end of the title's row. */
  action?: ReactNode;
  /** For content that scrolls by itself: whether a pull on it moves the sheet, as it does at a list's top. */
  contentPulls?: boolean;
  testID?: string;
  children: ReactNode;
}

/** Slides up over the screen and above the keyboard; closes when it is pulled down. What is too high for it scrolls. */
export function BottomSheet({ visible, onClose, ...sheet }: BottomSheetProps) {
  const motion = useDrawerMotion({ visible, onClose, axis: 'y' });
  if (!motion.isPresent) return null;
  return (
    <OverlayModal
      testID={sheet.testID}
      accessibilityLabel={sheet.title}
      visible
      transparent
      onRequestClose={onClose}
    >
      <GestureHandlerRootView style={styles.window}>
        <Sheet {...sheet} onClose={onClose} motion={motion} />
      </GestureHandlerRootView>
    </OverlayModal>
  );
}

interface SheetProps extends Omit<BottomSheetProps, 'visible'> {
  motion: ReturnType<typeof useDrawerMotion>;
}

function Sheet({ title, onClose, action, contentPulls, children, motion }: SheetProps) {
  const { colors } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const keyboard = useKeyboardOverlap();
  const [isAtTop, setIsAtTop] = useState(true);
  const { openness, drawerStyle, scrimStyle, setLength, pull, letGo } = motion;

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
    <View
      ref={keyboard.attach}
      style={[styles.screen, { paddingTop: top + spacing[6], paddingBottom: keyboard.overlap }]}
    >
      <Animated.View style={[StyleSheet.absoluteFill, scrimStyle]}>
        <Scrim accessibilityLabel={`关闭${title}`} onPress={onClose} />
      </Animated.View>
      <Animated.View
        style={[styles.shrinks, drawerStyle]}
        onLayout={({ nativeEvent }) => setLength(nativeEvent.layout.height)}
      >
        <SheetSurface
          style={[styles.shrinks, { paddingBottom: spacing[2] + (keyboard.overlap > 0 ? 0 : bottom) }]}
        >
          <GestureDetector gesture={pullDown()}>
            <View>
              <View style={[styles.grip, { backgroundColor: colors['text.tertiary'] }]} />
              <DrawerHeader title={title} action={action} />
            </View>
          </GestureDetector>
          <GestureDetector gesture={pullDown().enabled(contentPulls ?? isAtTop)}>
            {contentPulls === undefined ? (
              <ScrollView
                style={styles.content}
                contentContainerStyle={isAtTop ? pullsDown : undefined}
                keyboardShouldPersistTaps="handled"
                bounces={false}
                onScroll={({ nativeEvent }) => setIsAtTop(nativeEvent.contentOffset.y <= 0)}
                scrollEventThrottle={16}
              >
                {children}
              </ScrollView>
            ) : (
              <View style={styles.shrinks}>{children}</View>
            )}
          </GestureDetector>
        </SheetSurface>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1 },
  screen: { flex: 1, justifyContent: 'flex-end' },
  shrinks: { flexShrink: 1 },
  content: { flexGrow: 0, flexShrink: 1 },
  grip: { alignSelf: 'center', width: 32, height: 4, borderRadius: 2, marginTop: spacing[2] },
});
