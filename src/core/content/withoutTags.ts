// The tags that HTML has for texts. "Array<string>", "<100" and a name in angle brackets are ordinary text.
const NAMES =
  'a|abbr|b|big|blockquote|br|center|cite|code|del|details|div|em|figcaption|figure|font|h[1-6]|hr|i|iframe|img|ins|' +
  'kbd|li|mark|ol|p|picture|pre|q|rb|rp|rt|ruby|s|samp|script|small|source|span|strike|strong|style|sub|summary|sup|' +
  'table|tbody|td|tfoot|th|thead|tr|tt|u|ul|video|wbr';
/** A comment ends before the next one starts, so that even a text full of unclosed comments is searched only once. */
const COMMENT = '<!--(?:(?!<!--)[^])*?-->';
const CODE_OR_TAG = new RegExp(
  `\`[^\`]*\`|${COMMENT}|</?(?:${NAMES})(?:\\s[\\w\\s:-]*=[^<>]*|\\s+open|\\s*/?)>`,
  'gi',
);
const LINE_BREAK = /^<br\b/i;

/** Removes HTML tags and comments from a text, but not from code in it. `lineBreak` replaces `<br>`. */
export const withoutTags = (text: string, lineBreak = ''): string =>
  text.includes('<')
    ? text.replace(CODE_OR_TAG, (found) => {
        if (found.startsWith('`')) return found;
        return LINE_BREAK.test(found) ? lineBreak : '';
      })
    : text;
