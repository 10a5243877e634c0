import { useIsFocused } from 'expo-router';
import { DoubleTapGuard } from '@/ui/press/DoubleTapGuard';

/** A page needs the guard when it opens, and when the page over it closes. */
export const PageGuard = () => (useIsFocused() ? <DoubleTapGuard /> : null);
