import { createReplacer } from './replaceOutsideCode';

const COMMON_TAGS =
  'a|abbr|b|big|blockquote|br|center|cite|code|del|details|div|em|figcaption|figure|font|h[1-6]|hr|i|iframe|img|ins|' +
  'kbd|li|mark|ol|p|picture|pre|q|rb|rp|rt|ruby|s|samp|script|small|source|span|strike|strong|style|sub|summary|sup|' +
  'table|tbody|td|tfoot|th|thead|tr|tt|u|ul|video|wbr';
/** The other tags of HTML, also obsolete ones, and the one that Word adds to paragraphs. */
const OTHER_TAGS =
  'acronym|address|applet|area|article|aside|audio|base|basefont|bdi|bdo|bgsound|blink|body|button|canvas|caption|col|' +
  'colgroup|data|datalist|dd|dfn|dialog|dir|dl|dt|embed|fieldset|footer|form|frame|frameset|head|header|hgroup|html|' +
  'image|input|isindex|keygen|label|legend|link|listing|main|map|marquee|math|menu|menuitem|meta|meter|multicol|nav|' +
  'nextid|nobr|noembed|noframes|noscript|o:p|object|optgroup|option|output|param|plaintext|progress|rtc|search|section|' +
  'select|selectedcontent|slot|spacer|svg|template|textarea|time|title|track|var|xmp';
/** The attributes of HTML that need no value. With other words, "a <b and b> c" is ordinary text. */
const FLAGS =
  'allowfullscreen|async|autofocus|autoplay|checked|compact|controls|declare|default|defer|disabled|formnovalidate|' +
  'hidden|inert|ismap|itemscope|loop|multiple|muted|nohref|nomodule|noresize|noshade|novalidate|nowrap|open|' +
  'playsinline|readonly|required|reversed|scoped|seamless|selected|truespeed|typemustmatch';
/** A comment ends before the next one starts, so that even a text full of unclosed comments is searched only once. */
const COMMENT = '<!--(?:(?!<!--)[^])*?-->';

/**
 * A `<br>` becomes a line break. "Array<string>", "<100", a name in angle brackets and a type such as "Set<Source>" are
 * ordinary text.
 */
function createTagRemover(names: string): (text: string) => string {
  const tag = `</?(${names})(?:\\s[\\w\\s:-]*=[^<>]*|(?:\\s+(?:${FLAGS}))*\\s*/?)>`;
  const remove = createReplacer(`${COMMENT}|${tag}`, ([found, name = '']) => {
    const isTag = name === name.toLowerCase() || name === name.toUpperCase();
    if (!isTag) return found;
    return /^<br\b/i.test(found) ? '\n' : '';
  });
  return (text) => (text.includes('<') ? remove(text) : text);
}

/** Removes HTML tags and comments from a text, but not from code in it. */
export const withoutTags = createTagRemover(`${COMMON_TAGS}|${OTHER_TAGS}`);

/** Removes only the tags of formatted text. In a reply of the assistant, "<title>" and "<input>" are usually words. */
export const withoutCommonTags = createTagRemover(COMMON_TAGS);
