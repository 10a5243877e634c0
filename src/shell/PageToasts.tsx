import { useIsFocused } from 'expo-router';
import { ToastOverlayHost } from '@/ui/toasts/ToastHost';

/**
 * For a page that phones show in a window of its own. It shows the toasts only while it is active, because another page
 * may cover it.
 */
export const PageToasts = () => (useIsFocused() ? <ToastOverlayHost /> : null);
