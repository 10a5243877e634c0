import { useContext, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { useKeyboardOverlap } from '@/ui/hooks';
import { components } from '@/ui/theme';
import {
  nextToastLayerKey,
  registerToastLayer,
  type ToastLayerName,
  useIsTopToastLayer,
} from '@/ui/toastLayerStore';
import { toastStore, useToast } from '@/ui/toastStore';
import { ToastCard } from './ToastCard';

const GAP = 12;

interface ToastHostProps {
  layer?: ToastLayerName;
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
  useEffect(() => {
    if (!toast) return;
    const timer = setTimeout(() => dismiss(toast.id), toast.durationMs);
    return () => clearTimeout(timer);
  }, [toast, dismiss]);

  const inset = useContext(SafeAreaInsetsContext)?.bottom ?? 0;
  const keyboard = useKeyboardOverlap();
  if (!toast) return null;
  const below = (layer === 'app' ? components.tabBar.height : 0) + inset + extraBottomOffset;
  return (
    <View
      ref={keyboard.attach}
      onLayout={keyboard.remeasure}
      testID={`toast-host-${layer}`}
      style={[
        StyleSheet.absoluteFill,
        styles.host,
        { paddingBottom: Math.max(below, keyboard.overlap) + GAP },
      ]}
    >
      <ToastCard toast={toast} onDismiss={() => dismiss(toast.id)} />
    </View>
  );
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
