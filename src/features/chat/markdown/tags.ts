// The tags that HTML has for texts. "Array<string>", "<100" and a name in angle brackets are ordinary text.
const NAMES =
  'a|abbr|b|big|blockquote|br|center|cite|code|del|details|div|em|font|h[1-6]|hr|i|iframe|img|ins|kbd|li|mark|ol|p|' +
  'picture|pre|q|s|samp|script|small|source|span|strike|strong|style|sub|summary|sup|table|tbody|td|tfoot|th|thead|' +
  'tr|tt|u|ul|video|wbr';
const CODE_OR_TAG = new RegExp(
  `\`[^\`]*\`|<!--.*?-->|</?(?:${NAMES})(?:\\s[\\w\\s:-]*=[^<>]*|\\s*/?)>`,
  'gi',
);

/** Removes HTML tags and comments from a line, but not from code in it. */
export const withoutTags = (line: string): string =>
  line.includes('<') ? line.replace(CODE_OR_TAG, (found) => (found.startsWith('`') ? found : '')) : line;
