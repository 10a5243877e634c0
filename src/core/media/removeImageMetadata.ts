import { textAt } from '@/core/imageSize';

/** The chunks that decide how an image looks. All others may say where, when and by whom it was made. */
const VISIBLE_CHUNKS = {
  // Decoders must understand the chunks that begin with a capital letter.
  png: /^([A-Z]|tRNS|gAMA|cHRM|sRGB|iCCP|cICP|mDCV|cLLI|sBIT|bKGD|hIST|sPLT|pHYs|acTL|fcTL|fdAT)/,
  webp: /^(VP8|ALPH|ANIM|ANMF|ICCP)/,
};

/** The bits with which a WebP file declares its Exif and XMP chunks. */
const WEBP_METADATA_FLAGS = 0b1100;

/** Cuts the metadata out of the file. Encoding the image again would lose its animation. */
export function removeImageMetadata(
  bytes: Uint8Array<ArrayBuffer>,
  format: 'png' | 'webp',
): Uint8Array<ArrayBuffer> {
  const isPng = format === 'png';
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const headerLength = isPng ? 8 : 12;
  const kept = new Uint8Array(bytes.length);
  kept.set(bytes.subarray(0, headerLength));
  let length = headerLength;
  for (let at = headerLength; at + 8 <= bytes.length; ) {
    const dataLength = view.getUint32(isPng ? at : at + 4, !isPng);
    const type = textAt(bytes, isPng ? at + 4 : at, 4);
    // A PNG chunk ends with a checksum. A WebP chunk has an even length.
    const chunk = bytes.subarray(at, at + 8 + dataLength + (isPng ? 4 : dataLength % 2));
    if (VISIBLE_CHUNKS[format].test(type)) {
      kept.set(chunk, length);
      length += chunk.length;
    }
    at += chunk.length;
    // Some editors leave parts of the original image behind the end.
    if (type === 'IEND') break;
  }
  if (!isPng) {
    new DataView(kept.buffer).setUint32(4, length - 8, true);
    if (textAt(kept, 12, 4) === 'VP8X') kept[20] = (kept[20] ?? 0) & ~WEBP_METADATA_FLAGS;
  }
  return kept.slice(0, length);
}
