import { createReplacer } from '@/core/content/replaceOutsideCode';
import { withoutTags } from '@/core/content/withoutTags';
import { normalizePlainTextV1, splitAtEmptyLines } from '../plainText';

/** An image does not contain "![", so that even a text full of these marks is searched only once. */
const IMAGE = String.raw`!\[((?:(?!!\[)[^\]])*)\]\((?:(?!!\[)[^)])*\)`;
const IMAGES = new RegExp(IMAGE, 'g');
const withoutImages = createReplacer(IMAGE, ([, alt = '']) => alt);
const TAGS = /<[^<>]*>/g;

/** Converted ebooks contain these in addition to HTML tags. A page break separates two paragraphs. */
const EBOOK_TAGS = /<(?:\?xml|!doctype|(\/?mbp:pagebreak))\b[^<>]*>/gi;
const inPlaceOf = (pageBreak?: string) => (pageBreak ? '\n\n' : '');
const replaceEbookTags = createReplacer(EBOOK_TAGS.source, ([, pageBreak]) => inPlaceOf(pageBreak));

function withoutEbookTags(markup: string): string {
  const text = replaceEbookTags(markup);
  return text === markup ? markup : splitAtEmptyLines(text).join('\n\n');
}

// Most texts contain neither, and on a phone each pattern takes as long as everything else.
const hasMarkup = (markup: string) => markup.includes('![') || markup.includes('<');

/** The text without HTML tags, and with alt texts in place of images. Code in it stays as written. */
export const bareText = (markup: string): string =>
  hasMarkup(markup) ? withoutEbookTags(withoutTags(withoutImages(markup))) : markup;

/** The text as the server has it in its plain text: without anything in angle brackets, also in code. */
export const bareTextOnServer = (markup: string): string =>
  hasMarkup(markup) ? markup.replace(IMAGES, '$1').replace(TAGS, '') : markup;

/**
 * The form in which the formatted text is compared with the server's plain text. Where a tag was removed, only one of
 * them may have an empty line, and the server's text may still have the tags of ebooks.
 */
export function comparableText(text: string): string {
  const words = text.includes('<') ? text.replace(EBOOK_TAGS, (_, pageBreak) => inPlaceOf(pageBreak)) : text;
  return splitAtEmptyLines(normalizePlainTextV1(words)).join('\n');
}
