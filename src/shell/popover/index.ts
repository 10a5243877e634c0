export { MenuRow } from './MenuRow';
export { Popover } from './Popover';
