import { createMarkFinder } from './createMarkFinder';

/** Replaces each image with its alt text. */
function withoutImages(text: string): string {
  let at = text.indexOf('![');
  if (at === -1) return text;
  const find = createMarkFinder(text);
  let result = '';
  let from = 0;
  while (at !== -1) {
    const altEnd = find(']', at + 2);
    const end = altEnd === -1 ? -1 : find(')', altEnd + 2);
    if (end === -1) break;
    if (text[altEnd + 1] === '(') {
      result += text.slice(from, at) + text.slice(at + 2, altEnd);
      from = end + 1;
    }
    at = text.indexOf('![', Math.max(from, at + 2));
  }
  return result + text.slice(from);
}

// Only these start a tag. "a < b" and "读<心经>时" are text.
const TAG_START = /<[a-z/!]/gi;

function withoutTags(text: string): string {
  if (!text.includes('<')) return text;
  let result = '';
  let from = 0;
  for (const { index } of text.matchAll(TAG_START)) {
    if (index < from) continue;
    const end = text.indexOf('>', index);
    if (end === -1) break;
    result += text.slice(from, index);
    from = end + 1;
  }
  return result + text.slice(from);
}

/** The text without HTML tags, and with alt texts in place of images. */
export const bareText = (text: string): string => withoutTags(withoutImages(text));
