/** For a list that lies on its side: a plain wheel scrolls it, where there are wheels. */
export const scrollsByWheel: object = {};
