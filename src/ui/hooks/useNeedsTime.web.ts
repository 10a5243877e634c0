/**
 * Whether the user needs more time to reach what a press has opened, because they use a screen reader or a keyboard.
 */
export { wasPressedByKey as useNeedsTime } from '../press/deferPress.web';
