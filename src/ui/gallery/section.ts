import type { ComponentType } from 'react';

/** A part of the gallery: some components in all their states. */
export interface GallerySection {
  title: string;
  Content: ComponentType;
}
