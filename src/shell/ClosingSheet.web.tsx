import { markAsClosing } from '@/ui/sheets/LetTouchesThrough.web';

/** Lets touches through the sheet to the page below. */
function letTouchesThrough(marker: HTMLElement | null, onTouchBelow: () => void) {
  // The navigator's own element for a page is three levels above the page's content.
  const sheet = marker?.closest('[role=main]')?.parentElement?.parentElement?.parentElement;
  if (!sheet) return;
  const unmark = markAsClosing(sheet);
  // The navigator keeps the page below inert until the sheet's route is gone.
  const page = sheet.previousElementSibling;
  if (page instanceof HTMLElement) page.inert = false;
  const onTouch = ({ target }: PointerEvent) => {
    if (!sheet.contains(target as Node)) onTouchBelow();
  };
  document.addEventListener('pointerdown', onTouch, { capture: true });
  return () => {
    unmark();
    document.removeEventListener('pointerdown', onTouch, { capture: true });
  };
}

interface ClosingSheetProps {
  onTouchBelow: () => void;
}

export const ClosingSheet = ({ onTouchBelow }: ClosingSheetProps) => (
  <div hidden ref={(marker) => letTouchesThrough(marker, onTouchBelow)} />
);
