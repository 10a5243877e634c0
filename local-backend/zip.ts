import { crc32, deflateRawSync } from 'node:zlib';

interface ZipEntry {
  name: string;
  content: string | Uint8Array;
  /** Epoch milliseconds. */
  changedAt: number;
}

const VERSION = 20;
const NAMES_ARE_UTF8 = 0x0800;
const DEFLATED = 8;

/** The format of MS-DOS: steps of two seconds, and years from 1980 on. */
function dosTime(epochMs: number): [time: number, date: number] {
  const at = new Date(epochMs);
  return [
    (at.getUTCHours() << 11) | (at.getUTCMinutes() << 5) | (at.getUTCSeconds() >> 1),
    ((at.getUTCFullYear() - 1980) << 9) | ((at.getUTCMonth() + 1) << 5) | at.getUTCDate(),
  ];
}

/** Numbers of two or four bytes in little-endian order. */
function bytes(...fields: [value: number, size: 2 | 4][]): Buffer {
  const buffer = Buffer.alloc(fields.reduce((length, [, size]) => length + size, 0));
  let offset = 0;
  for (const [value, size] of fields) offset = buffer.writeUIntLE(value, offset, size);
  return buffer;
}

export function zip(entries: ZipEntry[]): Buffer {
  const files: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const { name, content, changedAt } of entries) {
    const fileName = Buffer.from(name);
    const plain = Buffer.from(content);
    const packed = deflateRawSync(plain);
    const [time, date] = dosTime(changedAt);
    const common = bytes(
      [VERSION, 2],
      [NAMES_ARE_UTF8, 2],
      [DEFLATED, 2],
      [time, 2],
      [date, 2],
      [crc32(plain), 4],
      [packed.length, 4],
      [plain.length, 4],
      [fileName.length, 2],
      [0, 2],
    );
    const file = Buffer.concat([bytes([0x04034b50, 4]), common, fileName, packed]);
    const noExtras = bytes([0, 2], [0, 2], [0, 2], [0, 4], [offset, 4]);
    directory.push(bytes([0x02014b50, 4], [VERSION, 2]), common, noExtras, fileName);
    files.push(file);
    offset += file.length;
  }
  const index = Buffer.concat(directory);
  const count = entries.length;
  const end = bytes(
    [0x06054b50, 4],
    [0, 2],
    [0, 2],
    [count, 2],
    [count, 2],
    [index.length, 4],
    [offset, 4],
    [0, 2],
  );
  return Buffer.concat([...files, index, end]);
}
