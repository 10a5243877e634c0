import { type RefObject, useRef } from 'react';
import { useFocusedEffect } from '@/core/navigation';
import { afterFrame } from '@/ui/press/afterFrame';
import { giveFocus } from '@/ui/press/giveFocus';
import { isKeyboardInUse } from '@/ui/press/keepFocus.web';
import type { PageHeading, PageTitleOptions } from './usePageTitle';

/** Whether a field or button on the heading's page has the focus. It does not count while the text reader covers it. */
function isFocusTaken(heading: HTMLElement): boolean {
  const focused = document.activeElement;
  const isInPage = focused !== null && heading.closest('[role=main]')?.contains(focused) === true;
  return isInPage && getComputedStyle(focused).visibility === 'visible';
}

/**
 * Names the browser's window after the visible page. Returns a ref for the page's heading. It gets the focus once, so
 * that screen readers announce the new page. Tabs do not use the ref, because there the focus is on the tab.
 */
export function usePageTitle(title?: string, { hasMessageField = false }: PageTitleOptions = {}) {
  const heading: RefObject<PageHeading | null> = useRef(null);
  const announced = useRef<HTMLElement>(null);
  useFocusedEffect(() => {
    if (!title) return;
    const before = document.title;
    document.title = title;
    afterFrame(() => {
      const element = heading.current as unknown as HTMLElement | null;
      // The focus moves only once. But if the page has replaced its heading after loading, the focus was lost with the
      // old one.
      if (!element || announced.current?.isConnected) return;
      announced.current = element;
      // `keepFocus` gives the focus to the message field.
      if (!isFocusTaken(element) && !(hasMessageField && isKeyboardInUse())) giveFocus(heading.current);
    });
    return () => {
      // When the text reader closes, the page below it does not set its title again. So restore that title.
      if (document.title === title) document.title = before;
    };
  }, title);
  return heading;
}
