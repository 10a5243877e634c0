import { createReplacer } from '@/core/content/replaceOutsideCode';
import { withoutTags } from '@/core/content/withoutTags';

/** An image does not contain "![", so that even a text full of these marks is searched only once. */
const IMAGE = String.raw`!\[((?:(?!!\[)[^\]])*)\]\((?:(?!!\[)[^)])*\)`;
const IMAGES = new RegExp(IMAGE, 'g');
const withoutImages = createReplacer(IMAGE, ([, alt = '']) => alt);
const TAGS = /<[^<>]*>/g;

/** Converted ebooks contain these in addition to HTML tags. */
const withoutEbookTags = createReplacer(String.raw`<(?:\?xml|!doctype|/?mbp:pagebreak)\b[^<>]*>`, () => '');

// Most texts contain neither, and on a phone each pattern takes as long as everything else.
const hasMarkup = (markup: string) => markup.includes('![') || markup.includes('<');

/** The text without HTML tags, and with alt texts in place of images. Code in it stays as written. */
export const bareText = (markup: string): string =>
  hasMarkup(markup) ? withoutEbookTags(withoutTags(withoutImages(markup))) : markup;

/** The text as the server has it in its plain text: without anything in angle brackets, also in code. */
export const bareTextOnServer = (markup: string): string =>
  hasMarkup(markup) ? markup.replace(IMAGES, '$1').replace(TAGS, '') : markup;
