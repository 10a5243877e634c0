/** On phones, screen readers go by the position on the screen, whatever the order of the elements. */
export const platformListProps = {};
