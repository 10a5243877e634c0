import type { ComponentType } from 'react';

/** One page of the gallery: some parts of the design in all their states. */
export interface GallerySection {
  title: string;
  Content: ComponentType;
}
