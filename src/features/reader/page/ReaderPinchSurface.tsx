import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import {
  type ComposedGesture,
  Gesture,
  GestureDetector,
  type GestureType,
} from 'react-native-gesture-handler';
import { useIsForeground } from '@/ui/hooks';
import {
  READER_FONT_SIZE_MAX,
  READER_FONT_SIZE_MIN,
  READER_FONT_SIZE_OPTIONS,
} from '../engine/readerSettings';
import { pinchPreviewFontSize, snapReaderFontSize } from '../engine/touch/pinch';

interface ReaderPinchSurfaceProps {
  fontSize: number;
  /** The size to draw with while the fingers move; null when they have left. */
  onPreview: (fontSize: number | null) => void;
  onCommit: (fontSize: number) => void;
  disabled?: boolean;
  /** Recognised together with the pinch. */
  composeWith?: GestureType | ComposedGesture;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** Two fingers change the size of the text, which follows them. */
export function ReaderPinchSurface({
  fontSize,
  onPreview,
  onCommit,
  disabled = false,
  composeWith,
  children,
  style,
}: ReaderPinchSurfaceProps) {
  const size = useRef<{ from: number; now: number } | null>(null);
  const end = (isDone: boolean) => {
    const pinch = size.current;
    if (!pinch) return;
    size.current = null;
    if (isDone) onCommit(snapReaderFontSize(pinch.now, READER_FONT_SIZE_OPTIONS));
    onPreview(null);
  };

  const isForeground = useIsForeground();
  const cancel = useEffectEvent(() => end(false));
  useEffect(() => {
    if (!isForeground) cancel();
  }, [isForeground]);

  const pinch = Gesture.Pinch()
    .runOnJS(true)
    .enabled(!disabled)
    .onStart(() => {
      size.current = { from: fontSize, now: fontSize };
    })
    .onUpdate(({ scale }) => {
      const { current } = size;
      if (!current || !(scale > 0)) return;
      const next = pinchPreviewFontSize(current.from, 1, scale, READER_FONT_SIZE_MIN, READER_FONT_SIZE_MAX);
      if (next === current.now) return;
      current.now = next;
      onPreview(next);
    })
    .onFinalize((_event, isDone) => end(isDone));
  return (
    <GestureDetector gesture={composeWith ? Gesture.Simultaneous(pinch, composeWith) : pinch}>
      <View style={style}>{children}</View>
    </GestureDetector>
  );
}
