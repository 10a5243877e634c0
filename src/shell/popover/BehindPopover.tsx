import type { ReactNode } from 'react';
import { InertBackground } from '@/ui/press/InertBackground';
import type { AnchorRect } from '../conversation/useAnchor';

interface BehindPopoverProps {
  /** What the open menu belongs to, if one is open. */
  anchor: AnchorRect | null | undefined;
  children: ReactNode;
}

/** A page under its menus. */
export const BehindPopover = ({ anchor, children }: BehindPopoverProps) => (
  <InertBackground isBehind={Boolean(anchor)} opener={anchor?.opener} style={{ flex: 1 }}>
    {children}
  </InertBackground>
);
