/** For a page below an open sheet. On phones, the navigator keeps screen readers and keyboards out of it. */
export const PageBelowSheetMarker = () => null;
