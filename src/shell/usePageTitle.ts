import { type RefObject, useRef } from 'react';
import type { Text, View } from 'react-native';

export type PageHeading = Text & View;

export interface PageTitleOptions {
  /** Users of a keyboard continue in the message field, and not at the heading. */
  hasMessageField?: boolean;
}

/** Phones announce a new page themselves. */
export const usePageTitle = (_title?: string, _options?: PageTitleOptions): RefObject<PageHeading | null> =>
  useRef(null);
