import { useIsFocused } from 'expo-router';
import { DoubleTapGuard } from '@/ui/press/DoubleTapGuard';

/** A page comes to the front when it is opened, and when the page over it has gone. */
export const PageGuard = () => (useIsFocused() ? <DoubleTapGuard /> : null);
