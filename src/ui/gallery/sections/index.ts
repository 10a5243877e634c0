import type { GallerySection } from '../section';
import { avatars } from './avatars';
import { colors } from './colors';
import { icons } from './icons';
import { pressables } from './pressables';
import { serverData } from './serverData';
import { settings } from './settings';
import { sheets } from './sheets';
import { states } from './states';
import { surfaces } from './surfaces';
import { text } from './text';

export const sections: GallerySection[] = [
  text,
  colors,
  surfaces,
  icons,
  pressables,
  states,
  serverData,
  sheets,
  settings,
  avatars,
];
