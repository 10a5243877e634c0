import { crc32 } from 'node:zlib';
import { removeImageMetadata } from './removeImageMetadata';

const WEBP_WITH_METADATA = 0b0001_1110;
const WEBP_WITHOUT = 0b0001_0010;

function uint32(value: number, isLittleEndian: boolean): Buffer {
  const bytes = Buffer.alloc(4);
  if (isLittleEndian) bytes.writeUInt32LE(value);
  else bytes.writeUInt32BE(value);
  return bytes;
}

/** Each chunk contains its name as data. */
const png = (chunks: string, end = '') =>
  Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    ...chunks.split(' ').flatMap((type) => [uint32(4, false), Buffer.from(`${type}${type}#crc`)]),
    Buffer.from(end),
  ]);

/** Each chunk contains one byte, and another one that makes its length even. The first chunk contains the flags. */
function webp(flags: number, chunks: string[]) {
  const body = Buffer.concat(
    chunks.flatMap((type, index) => [
      Buffer.from(type),
      uint32(1, true),
      Buffer.from([index === 0 ? flags : 7, 0]),
    ]),
  );
  return Buffer.concat([Buffer.from('RIFF'), uint32(4 + body.length, true), Buffer.from('WEBP'), body]);
}

test.each([
  ['png', 'a photo', png('IHDR eXIf IDAT IEND'), png('IHDR IDAT IEND')],
  [
    'png',
    'an animation',
    png('IHDR iCCP acTL iTXt fcTL IDAT fdAT tEXt IEND'),
    png('IHDR iCCP acTL fcTL IDAT fdAT IEND'),
  ],
  ['png', 'a screenshot with the rest of a larger one', png('IHDR IEND', 'IDAT'), png('IHDR IEND')],
  [
    'webp',
    'an animation',
    webp(WEBP_WITH_METADATA, ['VP8X', 'ANIM', 'ANMF', 'ANMF', 'EXIF', 'XMP ']),
    webp(WEBP_WITHOUT, ['VP8X', 'ANIM', 'ANMF', 'ANMF']),
  ],
  ['webp', 'an image without metadata', webp(0, ['VP8 ']), webp(0, ['VP8 '])],
] as const)('a %s file with %s keeps only what is visible', (format, _, file, expected) => {
  expect(Buffer.from(removeImageMetadata(new Uint8Array(file), format)).toString('latin1')).toBe(
    expected.toString('latin1'),
  );
});

test('a rotated PNG image stays rotated, without the rest of its Exif data', () => {
  const orientation = '0112 0003 00000001 00060000';
  const place = '8825 0004 00000001 00000026';
  const withExif = (entries: string[]) => {
    const header = `4d4d002a 00000008 000${entries.length}`;
    const data = Buffer.from(`${header}${entries.join('')}00000000`.replace(/ /g, ''), 'hex');
    const chunk = Buffer.concat([Buffer.from('eXIf'), data]);
    const exif = Buffer.concat([uint32(data.length, false), chunk, uint32(crc32(chunk), false)]);
    return new Uint8Array(Buffer.concat([png('IHDR'), exif, png('IDAT IEND').subarray(8)]));
  };
  expect(removeImageMetadata(withExif([orientation, place]), 'png')).toEqual(withExif([orientation]));
  expect(removeImageMetadata(withExif([place]), 'png')).toEqual(new Uint8Array(png('IHDR IDAT IEND')));
});
