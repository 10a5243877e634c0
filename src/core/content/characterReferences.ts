/** The names of the characters from U+00A0 to U+00FF, in this order. */
const LATIN_NAMES =
  'nbsp iexcl cent pound curren yen brvbar sect uml copy ordf laquo not shy reg macr deg plusmn sup2 sup3 acute micro ' +
  'para middot cedil sup1 ordm raquo frac14 frac12 frac34 iquest Agrave Aacute Acirc Atilde Auml Aring AElig Ccedil ' +
  'Egrave Eacute Ecirc Euml Igrave Iacute Icirc Iuml ETH Ntilde Ograve Oacute Ocirc Otilde Ouml times Oslash Ugrave ' +
  'Uacute Ucirc Uuml Yacute THORN szlig agrave aacute acirc atilde auml aring aelig ccedil egrave eacute ecirc euml ' +
  'igrave iacute icirc iuml eth ntilde ograve oacute ocirc otilde ouml divide oslash ugrave uacute ucirc uuml yacute ' +
  'thorn yuml';
const OTHER_NAMES =
  'amp & lt < gt > quot " apos \' ensp \u2002 emsp \u2003 thinsp \u2009 zwnj \u200c zwj \u200d lrm \u200e rlm \u200f ' +
  'ndash – mdash — lsquo ‘ rsquo ’ sbquo ‚ ldquo “ rdquo ” bdquo „ lsaquo ‹ rsaquo › hellip … bull • dagger † ' +
  'Dagger ‡ permil ‰ prime ′ Prime ″ OElig Œ oelig œ euro € trade ™ larr ← uarr ↑ rarr → darr ↓ harr ↔ rArr ⇒ ' +
  'minus − radic √ infin ∞ asymp ≈ ne ≠ le ≤ ge ≥ loz ◊ hearts ♥';
/** Numbers from 128 to 159 mean the characters of an old Windows encoding. */
const WINDOWS = '€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008dŽ\u008f\u0090‘’“”•–—˜™š›œ\u009džŸ';

const REFERENCE = /&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi;
const REPLACEMENT_CHARACTER = '\ufffd';

let namedCharacters: Map<string, string> | undefined;

function characterNamed(name: string): string | undefined {
  namedCharacters ??= new Map([
    ...LATIN_NAMES.split(' ').map((latin, index) => [latin, String.fromCodePoint(0xa0 + index)] as const),
    ...Array.from(
      OTHER_NAMES.matchAll(/(\w+) (.)/g),
      ([, other = '', character = '']) => [other, character] as const,
    ),
  ]);
  return namedCharacters.get(name);
}

function characterNumbered(code: number): string {
  const isSurrogate = code >= 0xd800 && code <= 0xdfff;
  if (code === 0 || code > 0x10ffff || isSurrogate) return REPLACEMENT_CHARACTER;
  return WINDOWS[code - 0x80] ?? String.fromCodePoint(code);
}

/** Replaces references such as "&amp;" and "&#8220;" with their characters. References with unknown names stay. */
export const withoutReferences = (text: string): string =>
  text.includes('&')
    ? text.replace(REFERENCE, (reference, decimal?: string, hexadecimal?: string, name = '') => {
        if (decimal) return characterNumbered(Number(decimal));
        if (hexadecimal) return characterNumbered(Number.parseInt(hexadecimal, 16));
        return characterNamed(name) ?? reference;
      })
    : text;
