import type { ReactNode } from 'react';

/** Android and browsers announce changes in a live region themselves. */
export const announceLive = (_words: string): void => {};

export const Announcement = (_: { children: ReactNode }) => null;
