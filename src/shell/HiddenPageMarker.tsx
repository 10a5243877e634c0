interface HiddenPageMarkerProps {
  routeKey: string;
}

/** Part of every page. On phones, the navigator already does what a page needs while another one hides it. */
export const HiddenPageMarker = (_props: HiddenPageMarkerProps) => null;
