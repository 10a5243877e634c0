export type ReaderBackAction =
  'dismiss-typography' | 'dismiss-toc' | 'dismiss-selection' | 'close-reader' | 'system';

interface ReaderLayers {
  typographyOpen: boolean;
  tocOpen: boolean;
  selectionActive: boolean;
  /** The reader is shown over the page that opened it, so the navigator cannot close it. */
  inline: boolean;
}

/** What the back button closes first. */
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
