// The app itself opens its first tab, so the gallery has to be shown at every address.
export { default } from '.';
