import type { ReactNode } from 'react';
import { InertBackground } from '@/ui/press/InertBackground';
import type { AnchorRect } from '../conversation/useAnchor';

interface PopoverBackgroundProps {
  /** The element whose menu is open, if any. */
  anchor: AnchorRect | null | undefined;
  children: ReactNode;
}

/** The content of a page that has menus. Screen readers and the keyboard cannot reach it while a menu is open. */
export const PopoverBackground = ({ anchor, children }: PopoverBackgroundProps) => (
  <InertBackground isInert={Boolean(anchor)} opener={anchor?.opener} style={{ flex: 1 }}>
    {children}
  </InertBackground>
);
