import { useContext, useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { useKeyboardOverlap, useNeedsTime } from '@/ui/hooks';
import { components } from '@/ui/theme';
import {
  nextToastLayerKey,
  registerToastLayer,
  type ToastLayerName,
  useFootHeight,
  useIsTopToastLayer,
} from '@/ui/toastLayerStore';
import { type Toast, toastStore, useToast } from '@/ui/toastStore';
import { ToastCard } from './ToastCard';

const GAP = 12;
/** For two lines in large letters. */
const LEAST_ROOM = 80;

interface ToastHostProps {
  layer?: ToastLayerName;
  /** How high what it must not cover stands in its window. */
  extraBottomOffset?: number;
}

/**
 * Draws the current toast over the area it is mounted in, as its last child. Of all mounted hosts only the topmost
 * one draws it and counts its time; when that host goes, the next one shows the toast for its full time again.
 */
export function ToastHost({ layer = 'app', extraBottomOffset = 0 }: ToastHostProps) {
  const [key] = useState(nextToastLayerKey);
  useEffect(() => registerToastLayer(layer, key), [layer, key]);

  const onTop = useIsTopToastLayer(key);
  const current = useToast();
  const toast = onTop ? current : null;
  const { dismiss } = toastStore.getState();

  const { top = 0, bottom = 0 } = useContext(SafeAreaInsetsContext) ?? {};
  const { attach, overlap, remeasure } = useKeyboardOverlap();
  const { height } = useWindowDimensions();
  const foot = useFootHeight();
  if (!toast) return null;
  const isApp = layer === 'app';
  const bar = (isApp ? components.tabBar.height : 0) + bottom;
  const below = Math.max(bar, overlap) + (isApp ? foot : extraBottomOffset) + GAP;
  return (
    <View
      ref={attach}
      onLayout={remeasure}
      testID={`toast-host-${layer}`}
      style={[
        StyleSheet.absoluteFill,
        styles.host,
        // Over a sheet that fills the window there is no room: it covers the title then.
        { paddingBottom: Math.min(below, height - top - LEAST_ROOM) },
      ]}
    >
      <ToastCard toast={toast} onDismiss={() => dismiss(toast.id)} />
      <ToastTimer key={toast.id} toast={toast} />
    </View>
  );
}

function ToastTimer({
  toast: { id, action, durationMs, usefulMs = Number.POSITIVE_INFINITY },
}: {
  toast: Toast;
}) {
  const needsTime = useNeedsTime();
  const time = needsTime && action ? Math.max(durationMs, usefulMs) : durationMs;
  useEffect(() => {
    if (time === Number.POSITIVE_INFINITY) return;
    const timer = setTimeout(() => toastStore.getState().dismiss(id), time);
    return () => clearTimeout(timer);
  }, [id, time]);
  return null;
}

/** For everything that a native modal window shows: the window covers the app's own host. */
export function ToastOverlayHost(props: Omit<ToastHostProps, 'layer'>) {
  return <ToastHost {...props} layer="overlay" />;
}

const styles = StyleSheet.create({
  host: {
    alignItems: 'center',
    justifyContent: 'flex-end',
    paddingHorizontal: 16,
    pointerEvents: 'box-none',
  },
});
