import { useContext, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { components } from '@/ui/theme';
import {
  nextToastLayerKey,
  registerToastLayer,
  type ToastLayerName,
  useIsTopToastLayer,
} from '@/ui/toastLayerStore';
import { toastStore, useToast } from '@/ui/toastStore';
import { ToastCard } from './ToastCard';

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
  if (!toast) return null;
  const aboveTabBar = layer === 'app' ? components.tabBar.height : 0;
  return (
    <View
      testID={`toast-host-${layer}`}
      style={[styles.host, { bottom: aboveTabBar + inset + 12 + extraBottomOffset }]}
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
  host: { position: 'absolute', left: 16, right: 16, alignItems: 'center', pointerEvents: 'box-none' },
});
