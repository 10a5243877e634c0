/** Lets a modal window reach under both system bars. */
export const MODAL_EDGE_TO_EDGE = { statusBarTranslucent: true, navigationBarTranslucent: true } as const;

/** The credit line under the player. */
export const ZEN_BRAND_COPYRIGHT = '© 2026 Quillspire 静澜 · 原创冥想音乐';
