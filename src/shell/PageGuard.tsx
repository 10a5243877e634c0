import { useIsFocused } from 'expo-router';
import { SecondTapGuard } from '@/ui/press/SecondTapGuard';

/** A page comes to the front when it is opened, and when the page over it has gone. */
export const PageGuard = () => (useIsFocused() ? <SecondTapGuard /> : null);
