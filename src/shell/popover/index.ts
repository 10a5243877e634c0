export { BehindPopover } from './BehindPopover';
export { MenuRow } from './MenuRow';
export { useMenuEntry } from './menuEntry';
export { Popover } from './Popover';
