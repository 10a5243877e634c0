interface ClosingSheetProps {
  /** Called when the user touches the page below. */
  onTouchBelow: () => void;
}

/** For a sheet route that is closing. On phones, only the navigator decides when the page below gets touches again. */
export const ClosingSheet = (_props: ClosingSheetProps) => null;
