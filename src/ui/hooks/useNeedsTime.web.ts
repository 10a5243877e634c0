/**
 * Whether somebody may need long to find what their press has brought up: they listen to the page, or steer
 * by keys.
 */
export { wasPressedByKey as useNeedsTime } from '../press/answerFirst.web';
