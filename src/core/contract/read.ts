// How a record that comes from outside is read. A reader gives what it has understood, or UNFIT; it never throws.

export const INVALID = Symbol('unfit');
type Unfit = typeof INVALID;

export type Reader<Value> = (value: unknown) => Value | Unfit;
/** What a reader gives: `type Note = Read<typeof note>`. */
export type Read<From extends Reader<unknown>> = Exclude<ReturnType<From>, Unfit>;

export const text: Reader<string> = (value) => (typeof value === 'string' ? value : INVALID);

/** An id. Some servers count their records, others name them, and links hold texts. */
export const id: Reader<string> = (value) => text(typeof value === 'number' ? String(value) : value);

/** What is only sent back, as it came. */
export type Version = string | number;
export const version: Reader<Version> = (value) =>
  typeof value === 'string' || typeof value === 'number' ? value : INVALID;

/** They turn the order of letters around: "a\u202egpj.exe" would read as a picture. */
const DIRECTION_MARKS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** What a file is called, as its letters stand. */
export const plainFilename = (name: string): string => name.replace(DIRECTION_MARKS, '');
export const filename: Reader<string> = (value) => plainFilename(typeof value === 'string' ? value : '');

const ZERO_WIDTH_SPACES = /[\u200b\u2060\ufeff]/g;
const LINE_BREAKS = /\s*[\n\r\u2028\u2029]\s*/g;
/** More than blanks and what joins letters and emoji. */
const SAYS_SOMETHING = /(?!\u200c|\u200d|\ufe0f)\S/;

/** A name or a title: one line that says something. */
export const name: Reader<string> = (value) => {
  if (typeof value !== 'string' || !SAYS_SOMETHING.test(value)) return INVALID;
  const plain = value.replace(DIRECTION_MARKS, '').replace(ZERO_WIDTH_SPACES, '');
  return SAYS_SOMETHING.test(plain) ? plain.replace(LINE_BREAKS, ' ').trim() : INVALID;
};

const DECIMAL = /^-?\d+(\.\d+)?$/;
/** Databases count in more digits than JSON's numbers hold, and some servers hand such counts on as texts. */
export const number: Reader<number> = (value) => {
  if (typeof value === 'number') return value;
  return typeof value === 'string' && DECIMAL.test(value) ? Number(value) : INVALID;
};
export const flag: Reader<boolean> = (value) => (typeof value === 'boolean' ? value : INVALID);

export const oneOf =
  <const Value extends string | number | boolean>(...values: Value[]): Reader<Value> =>
  (value) =>
    values.find((each) => each === value) ?? INVALID;

/** What is missing or wrong becomes the fallback. */
export const or =
  <Value>(read: Reader<Value>, fallback: NoInfer<Value>): Reader<Value> =>
  (value) => {
    const result = read(value);
    return result === INVALID ? fallback : result;
  };
export const orNull = <Value>(read: Reader<Value>) => or<Value | null>(read, null);
export const optional = <Value>(read: Reader<Value>) => or<Value | undefined>(read, undefined);

/** Asks for the next page of a list; null at its end. */
export const cursor: Reader<string | null> = (value) => orNull(id)(value) || null;

/** For what may be absent, and is not to be taken for absent when it is wrong. */
export const nullable =
  <Value>(read: Reader<Value>): Reader<Value | null> =>
  (value) =>
    value == null ? null : read(value);

/** Leaves out the elements that do not fit. */
export const listOf =
  <Value>(read: Reader<Value>): Reader<Value[]> =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((each): each is Value => each !== INVALID) : INVALID;

type Fields = Record<string, Reader<unknown>>;
type OptionalName<From extends Fields> = {
  [Name in keyof From]: undefined extends Read<From[Name]> ? Name : never;
}[keyof From];
type Whole<From extends Fields> = {
  [Name in Exclude<keyof From, OptionalName<From>>]: Read<From[Name]>;
} & { [Name in OptionalName<From>]?: Read<From[Name]> };
type Flat<Value> = { [Name in keyof Value]: Value[Name] };

/** A JSON object with these fields. It does not fit when one of them does not; other fields are left out. */
export function record<From extends Fields>(fields: From): Reader<Flat<Whole<From>>> {
  const readers = Object.entries(fields);
  return (value) => {
    if (typeof value !== 'object' || value === null) return INVALID;
    const result: Record<string, unknown> = {};
    for (const [name, read] of readers) {
      const field = read((value as Record<string, unknown>)[name]);
      if (field === INVALID) return INVALID;
      if (field !== undefined) result[name] = field;
    }
    return result as Flat<Whole<From>>;
  };
}

const asItIs = (value: unknown) => value;
/** A type for the compiler alone: for what the app sends, and for answers of which nothing is drawn or kept. */
export const typed = <Value>(): Reader<Value> => asItIs as Reader<Value>;
