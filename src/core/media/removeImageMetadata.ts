import { orientationOf, textAt } from '@/core/imageSize';

/** The chunks that decide how an image looks. All others may reveal where, when and with which camera it was made. */
const VISIBLE_CHUNKS = {
  // Decoders must understand the chunks that begin with a capital letter.
  png: /^([A-Z]|tRNS|gAMA|cHRM|sRGB|iCCP|cICP|mDCV|cLLI|sBIT|bKGD|hIST|sPLT|pHYs|acTL|fcTL|fdAT)/,
  webp: /^(VP8|ALPH|ANIM|ANMF|ICCP)/,
};

/** The bits with which a WebP file declares its Exif and XMP chunks. */
const WEBP_METADATA_FLAGS = 0b1100;

/** The checksum that ends each PNG chunk. */
function crc32(bytes: Uint8Array): number {
  let crc = ~0;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
  }
  return ~crc >>> 0;
}

/** A PNG chunk with Exif data that contains only the orientation. */
function orientationChunk(orientation: number): Uint8Array<ArrayBuffer> {
  const exifData = [
    0x4d,
    0x4d,
    0,
    42,
    0,
    0,
    0,
    8,
    0,
    1,
    1,
    0x12,
    0,
    3,
    0,
    0,
    0,
    1,
    0,
    orientation,
    0,
    0,
    0,
    0,
    0,
    0,
  ];
  const chunk = new Uint8Array([0, 0, 0, exifData.length, 0x65, 0x58, 0x49, 0x66, ...exifData, 0, 0, 0, 0]);
  new DataView(chunk.buffer).setUint32(chunk.length - 4, crc32(chunk.subarray(4, -4)));
  return chunk;
}

/**
 * Cuts the metadata out of the file, except the orientation of a PNG image. Encoding the image again would lose its
 * animation.
 */
export function removeImageMetadata(
  bytes: Uint8Array<ArrayBuffer>,
  format: 'png' | 'webp',
): Uint8Array<ArrayBuffer> {
  const isPng = format === 'png';
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const headerLength = isPng ? 8 : 12;
  const kept = [bytes.subarray(0, headerLength)];
  for (let at = headerLength; at + 8 <= bytes.length; ) {
    const dataLength = view.getUint32(isPng ? at : at + 4, !isPng);
    const type = textAt(bytes, isPng ? at + 4 : at, 4);
    // A PNG chunk ends with a checksum. A WebP chunk has an even length.
    const chunk = bytes.subarray(at, at + 8 + dataLength + (isPng ? 4 : dataLength % 2));
    const orientation = type === 'eXIf' ? orientationOf(view, at + 8) : 1;
    if (VISIBLE_CHUNKS[format].test(type)) kept.push(chunk);
    else if (orientation > 1 && orientation <= 8) kept.push(orientationChunk(orientation));
    at += chunk.length;
    // Some editors leave parts of the original image behind the end.
    if (type === 'IEND') break;
  }

  const cleaned = new Uint8Array(kept.reduce((sum, part) => sum + part.length, 0));
  let length = 0;
  for (const part of kept) {
    cleaned.set(part, length);
    length += part.length;
  }
  if (!isPng) {
    new DataView(cleaned.buffer).setUint32(4, length - 8, true);
    if (textAt(cleaned, 12, 4) === 'VP8X') cleaned[20] = (cleaned[20] ?? 0) & ~WEBP_METADATA_FLAGS;
  }
  return cleaned;
}
