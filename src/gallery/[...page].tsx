// The app goes to its first tab by itself.
export { default } from '.';
