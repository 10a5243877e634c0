export { MenuRow } from './MenuRow';
export { useMenuEntry } from './menuEntry';
export { Popover } from './Popover';
export { PopoverBackground } from './PopoverBackground';
