// Parsers for data from outside the app. A parser returns the typed value, or INVALID. It never throws.

import { EMPTY_LETTERS, isBlank } from './typedText';

export const INVALID = Symbol('invalid');
type Invalid = typeof INVALID;

export type Parser<Value> = (value: unknown) => Value | Invalid;
export type Parsed<From extends Parser<unknown>> = Exclude<ReturnType<From>, Invalid>;

export const text: Parser<string> = (value) => (typeof value === 'string' ? value : INVALID);

/** An ID. Some servers send numbers, but the app always uses strings. */
export const id: Parser<string> = (value) => text(typeof value === 'number' ? String(value) : value);

/** A value that the app only sends back to the server, unchanged. */
export type Version = string | number;
export const version: Parser<Version> = (value) =>
  typeof value === 'string' || typeof value === 'number' ? value : INVALID;

/** These characters reverse the order of letters: "a\u202egpj.exe" would be displayed as "aexe.jpg". */
const DIRECTION_MARKS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** Returns the name of a file without hidden characters that change how it is displayed. */
export const plainFilename = (name: string): string => name.replace(DIRECTION_MARKS, '');
export const filename: Parser<string> = (value) => plainFilename(typeof value === 'string' ? value : '');

const ZERO_WIDTH_SPACES = /[\u200b\u2060\ufeff]/g;
const LINE_BREAK = /[\n\r\u2028\u2029]/;

/** A name or a title: one line with visible text. */
export const name: Parser<string> = (value) => {
  if (typeof value !== 'string') return INVALID;
  const plain = value
    .replace(DIRECTION_MARKS, '')
    .replace(ZERO_WIDTH_SPACES, '')
    .replace(EMPTY_LETTERS, ' ')
    .split(LINE_BREAK)
    .map((line) => line.trim())
    .filter(Boolean)
    .join(' ');
  return isBlank(plain) ? INVALID : plain;
};

const DECIMAL = /^-?\d+(\.\d+)?$/;
/** Some servers send numbers as strings, because a JSON number cannot hold all digits of a large one. */
export const number: Parser<number> = (value) => {
  if (typeof value === 'number') return value;
  return typeof value === 'string' && DECIMAL.test(value) ? Number(value) : INVALID;
};
export const flag: Parser<boolean> = (value) => (typeof value === 'boolean' ? value : INVALID);

export const oneOf =
  <const Value extends string | number | boolean>(...values: Value[]): Parser<Value> =>
  (value) =>
    values.find((each) => each === value) ?? INVALID;

/** Returns the fallback when the value is missing or invalid. */
export const or =
  <Value>(read: Parser<Value>, fallback: NoInfer<Value>): Parser<Value> =>
  (value) => {
    const result = read(value);
    return result === INVALID ? fallback : result;
  };
export const orNull = <Value>(read: Parser<Value>) => or<Value | null>(read, null);
export const optional = <Value>(read: Parser<Value>) => or<Value | undefined>(read, undefined);

/** The cursor of a list's next page; null at the end of the list. */
export const cursor: Parser<string | null> = (value) => orNull(id)(value) || null;

/** Null when the value is missing. Unlike with `orNull`, an invalid value stays invalid. */
export const nullable =
  <Value>(read: Parser<Value>): Parser<Value | null> =>
  (value) =>
    value == null ? null : read(value);

/** Drops invalid elements. */
export const listOf =
  <Value>(read: Parser<Value>): Parser<Value[]> =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((each): each is Value => each !== INVALID) : INVALID;

type Fields = Record<string, Parser<unknown>>;
type OptionalName<From extends Fields> = {
  [Name in keyof From]: undefined extends Parsed<From[Name]> ? Name : never;
}[keyof From];
type RecordValue<From extends Fields> = {
  [Name in Exclude<keyof From, OptionalName<From>>]: Parsed<From[Name]>;
} & { [Name in OptionalName<From>]?: Parsed<From[Name]> };
type Flat<Value> = { [Name in keyof Value]: Value[Name] };

/** A JSON object with these fields. It is invalid when one of them is. Other fields are dropped. */
export function record<From extends Fields>(fields: From): Parser<Flat<RecordValue<From>>> {
  const readers = Object.entries(fields);
  return (value) => {
    if (typeof value !== 'object' || value === null) return INVALID;
    const result: Record<string, unknown> = {};
    for (const [name, read] of readers) {
      const field = read((value as Record<string, unknown>)[name]);
      if (field === INVALID) return INVALID;
      if (field !== undefined) result[name] = field;
    }
    return result as Flat<RecordValue<From>>;
  };
}

const unchanged = (value: unknown) => value;
/**
 * Only gives the value a type, without any check. For data that the app sends, and for responses that are checked
 * elsewhere or not displayed.
 */
export const typed = <Value>(): Parser<Value> => unchanged as Parser<Value>;
