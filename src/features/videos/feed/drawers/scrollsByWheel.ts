/** Props that let the mouse wheel scroll a horizontal list. Only browsers need them. */
export const scrollsByWheel: object = {};
