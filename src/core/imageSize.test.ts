import { canDecode, readImageSize } from './imageSize';

const from = (base64: string) => new Uint8Array(Buffer.from(base64, 'base64'));
const jpeg = (inserted = '') => {
  const hex = `ffd8 ffe000104a46494600010100000100010000 ${inserted} ffc0001108 00c8 012c 03012200021101031101`;
  return new Uint8Array(Buffer.from(hex.replace(/ /g, ''), 'hex'));
};
/** The Exif data of a photo taken with an upright phone. */
const EXIF_DATA = 'ffe1 0022 457869660000 4d4d002a00000008 0001 0112 0003 00000001 00060000 00000000';

const size = { width: 300, height: 200 };

test.each([
  ['PNG', from('iVBORw0KGgoAAAANSUhEUgAAASwAAADICAYAAABS39xVAAAH'), size],
  ['WebP', from('UklGRogCAABXRUJQVlA4IJoAAABwEACdASosAcgAPtFoslMo'), size],
  ['lossless WebP', from('UklGRgACAABXRUJQVlA4TBEAAAAvK8ExAAdQxCIWsf+BiOh/'), size],
  ['animated WebP', from('UklGRrQCAABXRUJQVlA4WAoAAAAwAAAAKwEAxwAASUNDUMgB'), size],
  ['JPEG', jpeg(), size],
  ['JPEG taken with an upright phone', jpeg(EXIF_DATA), { width: 200, height: 300 }],
  ['JPEG with damaged Exif data', jpeg('ffe1 0010 457869660000 4d4d002affffffff'), size],
  ['JPEG with bytes between its segments', jpeg('00ff00 ffffff fe 0002 ffd0 ff'), size],
  ['truncated JPEG', jpeg().subarray(0, 24), null],
  ['text', new TextEncoder().encode('no picture'), null],
])('the first bytes contain the size of a %s', (_, bytes, expected) => {
  expect(readImageSize(bytes)).toEqual(expected);
});

test.each([
  ['a large photo', { width: 9248, height: 6936 }, true],
  ['an image with too many pixels', { width: 30_000, height: 30_000 }, false],
  ['an image of unknown size', null, false],
])('whether %s is decoded', (_, size, expected) => {
  expect(canDecode(size)).toBe(expected);
});
