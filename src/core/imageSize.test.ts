import { isTooLargeToDecode, readImageSize } from './imageSize';

const from = (base64: string) => new Uint8Array(Buffer.from(base64, 'base64'));
const JPEG = 'ffd8ffe000104a46494600010100000100010000ffc0001108 00c8 012c 03012200021101031101';
const jpeg = (exifData = '') =>
  new Uint8Array(Buffer.from(JPEG.replace(/ /g, '').replace('ffc0', `${exifData}ffc0`), 'hex'));
/** The Exif data of a photo taken with an upright phone. */
const EXIF_DATA = 'ffe1 0022 457869660000 4d4d002a00000008 0001 0112 0003 00000001 00060000 00000000'.replace(
  / /g,
  '',
);

const size = { width: 300, height: 200 };

test.each([
  ['PNG', from('iVBORw0KGgoAAAANSUhEUgAAASwAAADICAYAAABS39xVAAAH'), size],
  ['WebP', from('UklGRogCAABXRUJQVlA4IJoAAABwEACdASosAcgAPtFoslMo'), size],
  ['lossless WebP', from('UklGRgACAABXRUJQVlA4TBEAAAAvK8ExAAdQxCIWsf+BiOh/'), size],
  ['animated WebP', from('UklGRrQCAABXRUJQVlA4WAoAAAAwAAAAKwEAxwAASUNDUMgB'), size],
  ['JPEG', jpeg(), size],
  ['JPEG taken with an upright phone', jpeg(EXIF_DATA), { width: 200, height: 300 }],
  ['truncated JPEG', jpeg().subarray(0, 24), null],
  ['text', new TextEncoder().encode('no picture'), null],
])('the first bytes contain the size of a %s', (_, bytes, expected) => {
  expect(readImageSize(bytes)).toEqual(expected);
});

test('an image with too many pixels is rejected, and a large photo is not', () => {
  expect(isTooLargeToDecode({ width: 30_000, height: 30_000 })).toBe(true);
  expect(isTooLargeToDecode({ width: 9248, height: 6936 })).toBe(false);
});
