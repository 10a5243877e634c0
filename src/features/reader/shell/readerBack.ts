export type ReaderBackAction =
  'dismiss-typography' | 'dismiss-toc' | 'dismiss-selection' | 'close-reader' | 'system';

interface ReaderLayers {
  typographyOpen: boolean;
  tocOpen: boolean;
  selectionActive: boolean;
  /** Shown over the page that opened it, and so not the navigator's to close. */
  inline: boolean;
}

/** What the back button undoes first. */
export function readerBackAction({
  typographyOpen,
  tocOpen,
  selectionActive,
  inline,
}: ReaderLayers): ReaderBackAction {
  if (typographyOpen) return 'dismiss-typography';
  if (tocOpen) return 'dismiss-toc';
  if (selectionActive) return 'dismiss-selection';
  return inline ? 'close-reader' : 'system';
}

export const readerBackConsumed = (action: ReaderBackAction): boolean => action !== 'system';
