export interface ImageSize {
  width: number;
  height: number;
}

/** A phone may need four bytes of memory for each pixel while it decodes an image. */
const MAX_PIXELS = 80_000_000;

/**
 * Whether an image can be decoded without crashing the app. Even a small file can contain a huge number of pixels. So an
 * image of unknown size is not decoded either.
 */
export const canDecode = (size: ImageSize | null): boolean =>
  size !== null && size.width * size.height <= MAX_PIXELS;

export const textAt = (bytes: Uint8Array, start: number, length: number) =>
  String.fromCharCode(...bytes.subarray(start, start + length));

/** From this orientation on, the image has to be rotated by 90 degrees. */
const FIRST_ROTATED_ORIENTATION = 5;
const ORIENTATION_TAG = 0x0112;

/** Returns how the image has to be turned, from the Exif data that begins at `start`. 1 means that it stays as it is. */
export function orientationOf(view: DataView, start: number): number {
  try {
    const isLittleEndian = view.getUint16(start) === 0x4949;
    const list = start + view.getUint32(start + 4, isLittleEndian);
    const count = view.getUint16(list, isLittleEndian);
    for (let entry = list + 2; entry < list + 2 + 12 * count; entry += 12) {
      if (view.getUint16(entry, isLittleEndian) === ORIENTATION_TAG)
        return view.getUint16(entry + 8, isLittleEndian);
    }
  } catch {
    // The Exif data is damaged. Decoders ignore it too.
  }
  return 1;
}

/** These JPEG markers are not followed by a segment. */
const isMarkerOnly = (marker: number) => marker === 0x01 || (marker >= 0xd0 && marker <= 0xd8);

function jpegSize(bytes: Uint8Array, view: DataView): ImageSize {
  let isRotated = false;
  for (let at = 2; ; ) {
    const marker = view.getUint8(at + 1);
    // Like decoders, skip everything between two segments, such as fill bytes (0xff) before a marker.
    if (view.getUint8(at) !== 0xff || marker === 0xff || marker === 0) {
      at += 1;
      continue;
    }
    if (marker === 0xe1 && textAt(bytes, at + 4, 4) === 'Exif')
      isRotated = orientationOf(view, at + 10) >= FIRST_ROTATED_ORIENTATION;
    // The image size follows one of these markers. The three exceptions start tables.
    if (marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)) {
      const sides = [view.getUint16(at + 7), view.getUint16(at + 5)] as const;
      const [width, height] = isRotated ? [sides[1], sides[0]] : sides;
      return { width, height };
    }
    at += isMarkerOnly(marker) ? 2 : 2 + view.getUint16(at + 2);
  }
}

function webpSize(bytes: Uint8Array, view: DataView): ImageSize | null {
  const readUint24 = (at: number) => view.getUint16(at, true) + (view.getUint8(at + 2) << 16);
  switch (textAt(bytes, 12, 4)) {
    case 'VP8X':
      return { width: readUint24(24) + 1, height: readUint24(27) + 1 };
    case 'VP8L': {
      const sides = view.getUint32(21, true);
      return { width: (sides & 0x3fff) + 1, height: ((sides >>> 14) & 0x3fff) + 1 };
    }
    case 'VP8 ':
      return { width: view.getUint16(26, true) & 0x3fff, height: view.getUint16(28, true) & 0x3fff };
    default:
      return null;
  }
}

/** An animated PNG declares its number of frames near the beginning of the file. */
export const isAnimatedPng = (bytes: Uint8Array): boolean => textAt(bytes, 0, 200).includes('acTL');

/** Returns the format from the first bytes of a file, because its name may be wrong. "heif" includes HEIC photos. */
export function imageFormatOf(bytes: Uint8Array): 'png' | 'jpeg' | 'webp' | 'heif' | null {
  if (textAt(bytes, 1, 3) === 'PNG') return 'png';
  if (textAt(bytes, 8, 4) === 'WEBP') return 'webp';
  if (bytes[0] === 0xff && bytes[1] === 0xd8) return 'jpeg';
  return textAt(bytes, 4, 4) === 'ftyp' ? 'heif' : null;
}

/**
 * Returns the size at which an image is displayed, without decoding it. The first bytes of the file are enough. Null
 * when they do not contain the size.
 */
export function readImageSize(bytes: Uint8Array): ImageSize | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  try {
    const format = imageFormatOf(bytes);
    if (format === 'png') return { width: view.getUint32(16), height: view.getUint32(20) };
    if (format === 'webp') return webpSize(bytes, view);
    if (format === 'jpeg') return jpegSize(bytes, view);
  } catch {
    // The file ends before its size.
  }
  return null;
}
