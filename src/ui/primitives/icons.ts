/** The app's icons, named by what they show or do, all from one outline set. */
export { default as ChevronDownIcon } from 'lucide-react-native/icons/chevron-down';
export { default as ChevronLeftIcon } from 'lucide-react-native/icons/chevron-left';
export { default as ChevronRightIcon } from 'lucide-react-native/icons/chevron-right';
export { default as InboxIcon } from 'lucide-react-native/icons/inbox';
export { default as WarningIcon } from 'lucide-react-native/icons/triangle-alert';
export { default as WifiOffIcon } from 'lucide-react-native/icons/wifi-off';
