import type { GallerySection } from '../section';
import { colors } from './colors';
import { icons } from './icons';
import { pressables } from './pressables';
import { surfaces } from './surfaces';
import { text } from './text';

export const sections: GallerySection[] = [text, colors, surfaces, icons, pressables];
