import { withoutReferences } from '@/core/content/characterReferences';
import type { ReaderBlock, ReaderImageRef } from '../block';
import { bareText } from './bareText';
import { safeReaderImageUri, safeReaderLinkHref } from './safeUrls';

const TITLE = /^(["'])([^"']*)["']$/;
const TAG = /<img\b/i;
const ATTRIBUTE = /([^\s"'<>/=]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'))?/g;
const CAPTION = /<figcaption\b/i;
const CAPTION_END = /<\/figcaption\s*>/i;
const FRAME = /^<\/?(?:figure|p)(?![\w-])/i;

const labelText = (markup: string) => withoutReferences(bareText(markup)).trim();

const imageBlock = (
  address: string,
  alt: string,
  title: string,
  syntax: ReaderImageRef['syntax'],
): ReaderBlock => ({
  kind: 'image',
  image: {
    uri: safeReaderImageUri(address),
    sourceUri: safeReaderLinkHref(address),
    alt: labelText(alt),
    title: labelText(title) || null,
    syntax,
  },
});

/** Parses `![alt](address "title")`. Returns null when the line contains anything else. */
export function readImageMarkup(line: string): ReaderBlock | null {
  const altEnd = line.indexOf(']');
  if (!line.startsWith('![') || line[altEnd + 1] !== '(' || !line.endsWith(')')) return null;
  const target = line.slice(altEnd + 2, -1).trim();
  const space = target.search(/\s/);
  const address = space === -1 ? target : target.slice(0, space);
  const title = space === -1 ? null : TITLE.exec(target.slice(space).trim());
  if (address === '' || (space !== -1 && !title)) return null;
  return imageBlock(address, line.slice(2, altEnd), title?.[2] ?? '', 'markdown');
}

/**
 * Removes the part from the first match of `opening` to the end of the next match of `closing`. `inside` is the removed
 * part, up to the closing match.
 */
function cut(text: string, opening: RegExp, closing: RegExp): { inside: string; rest: string } | null {
  const from = text.search(opening);
  const end = from === -1 ? null : closing.exec(text.slice(from));
  if (!end) return null;
  const to = from + end.index;
  return { inside: text.slice(from, to), rest: text.slice(0, from) + text.slice(to + end[0].length) };
}

/** Whether only `figure` and `p` tags are left around the image. */
function isOnlyFrame(text: string): boolean {
  return text.split('>').every((part, index, parts) => {
    const tag = part.trimStart();
    return index === parts.length - 1 ? tag === '' : FRAME.test(tag) && !tag.includes('<', 1);
  });
}

/** Parses an `img` tag with an optional caption. Returns null when the line contains other text. */
export function readImageTag(line: string): ReaderBlock | null {
  const tag = cut(line, TAG, />/);
  if (!tag) return null;
  const caption = cut(tag.rest, CAPTION, CAPTION_END);
  if (!isOnlyFrame(caption?.rest ?? tag.rest)) return null;
  const attributes: Record<string, string | undefined> = {};
  for (const [, name = '', double, single] of tag.inside.slice('<img'.length).matchAll(ATTRIBUTE)) {
    attributes[name.toLowerCase()] ??= double ?? single;
  }
  const words = caption?.inside.slice(caption.inside.indexOf('>') + 1) ?? '';
  return imageBlock(attributes.src ?? '', attributes.alt ?? words, attributes.title ?? '', 'html');
}
