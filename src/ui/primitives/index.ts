export { ButtonFace } from './ButtonFace';
export { BilibiliIcon, YoutubeIcon } from './brand-icons';
export { Icon, type IconGlyph, type IconProps, type IconTone } from './Icon';
export { Pressable44 } from './Pressable44';
export { Scrim } from './Scrim';
export { SheetSurface } from './SheetSurface';
export { Skeleton } from './Skeleton';
export { Surface, type SurfaceLevel, type SurfaceProps } from './Surface';
export { Text, type TextTone } from './Text';
