/** For a page that is hidden by another one. On phones, the navigator already does what is needed. */
export const HiddenPageMarker = () => null;
