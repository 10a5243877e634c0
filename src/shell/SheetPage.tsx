import { router } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { useRouteFocused } from '@/core/navigation';
import type { DrawerHeaderProps } from '@/ui/sheets/DrawerHeader';
import { SheetPanel } from '@/ui/sheets/SheetPanel';
import { useDrawerMotion } from '@/ui/sheets/useDrawerMotion';
import { ThemeScope } from '@/ui/theme';
import { goBack } from './goBack';
import { PageToasts } from './PageToasts';
import { pageUnderneath } from './returnTo';
import { SystemBars } from './SystemBars';

/** How the navigator shows a route that is a sheet: what it was opened from stays in sight. */
export const SHEET_ROUTE = { presentation: 'transparentModal', animation: 'fade' } as const;

/** The routes of "(main)" that are shown so. */
export const SHEETS = ['engagement/[pageRef]/comments', 'engagement/[pageRef]/chat'];

/** What belongs to such a route. Over a video, which is dark in either scheme, it is dark too. */
export function SheetScope({ children }: { children: ReactNode }) {
  const [isOverVideo] = useState(() => /^videos\b/.test(pageUnderneath(SHEETS) ?? ''));
  const isFocused = useRouteFocused();
  if (!isOverVideo) return children;
  return (
    <ThemeScope forceDark>
      {isFocused ? <SystemBars style="light" /> : null}
      {children}
    </ThemeScope>
  );
}

interface SheetPageProps extends DrawerHeaderProps {
  /** The part of the window that it takes. */
  share: number;
  /** Stands at its lower end, above the keyboard. */
  footer?: ReactNode;
  children: ReactNode;
}

/** The screen of a route that slides up over the one it was opened from. */
export function SheetPage({ share, footer, children, ...header }: SheetPageProps) {
  const [isOpen, setIsOpen] = useState(true);
  // A link opens it over nothing that would have to stay in sight.
  const [isAlone] = useState(() => !router.canGoBack());
  const close = () => setIsOpen(false);
  const motion = useDrawerMotion({ visible: isOpen, onClose: close, axis: 'y' });
  useEffect(() => {
    if (!motion.isPresent) goBack();
  }, [motion.isPresent]);
  return (
    <SheetPanel {...header} share={isAlone ? 1 : share} motion={motion} onClose={close} contentPulls={false}>
      <View style={{ flex: 1 }}>
        {children}
        <PageToasts />
      </View>
      {footer}
    </SheetPanel>
  );
}
