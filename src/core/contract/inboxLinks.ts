import {
  APP_WEB_ORIGIN,
  EBOOK_PUBLISHER_HOST,
  FOUNDER_BLOG_HOST,
  FOUNDER_DOMAIN,
  GOOGLE_PLAY_HOST,
  ROOT_WEB_ORIGIN,
} from '@/core/contract/origins';
import { parseUrl } from './url';

const hostOf = (origin: string) => origin.slice('https://'.length);

export const INBOX_ALLOWED_EXTERNAL_HOSTS: readonly string[] = [
  hostOf(ROOT_WEB_ORIGIN),
  hostOf(APP_WEB_ORIGIN),
  GOOGLE_PLAY_HOST,
  EBOOK_PUBLISHER_HOST,
  FOUNDER_BLOG_HOST,
  FOUNDER_DOMAIN,
];

const CONTROL_OR_SPACE = /[^!-~\u0080-\uffff]/;

/**
 * Whether a platform message may contain this link. Allowed are pages of the app, the wiki, and a few hosts over https.
 */
export function isAllowedInboxLink(link: string): boolean {
  if (link !== link.trim() || CONTROL_OR_SPACE.test(link)) return false;
  if (link.startsWith('/(main)/') || link === '/wiki' || link.startsWith('/wiki/')) return true;
  const url = parseUrl(link);
  return (
    url?.protocol === 'https:' &&
    url.username === '' &&
    url.password === '' &&
    INBOX_ALLOWED_EXTERNAL_HOSTS.includes(url.host)
  );
}

// The functions below find all link targets in a Markdown text. They may find too many, such as those in code blocks,
// but must not miss any. The texts come from outside, so the time must only grow in proportion to their length.

/**
 * Maps the position of each opening bracket to that of its closing one. Escaped brackets are ignored. At the character
 * `end`, brackets that are still open stay without a partner.
 */
function closingBrackets(text: string, [open, close]: string, end?: string): Map<number, number> {
  const found = new Map<number, number>();
  let unclosed: number[] = [];
  for (let index = 0; index < text.length; index += 1) {
    const character = text[index];
    if (character === '\\') index += 1;
    else if (character === end) unclosed = [];
    else if (character === open) unclosed.push(index);
    else if (character === close) {
      const start = unclosed.pop();
      if (start !== undefined) found.set(start, index);
    }
  }
  return found;
}

const unescaped = (destination: string) => destination.replace(/\\([\\()])/g, '$1');

/** Returns the target of an inline link. It begins at `start`, after the "(". Empty when the link is not closed. */
function inlineDestination(text: string, start: number, parentheses: Map<number, number>): string {
  if (text[start] === '<') {
    const bracketed = /<([^<>\n]*)>/y;
    bracketed.lastIndex = start;
    return unescaped(bracketed.exec(text)?.[1] ?? '');
  }
  for (let index = start; index < text.length; index += 1) {
    const character = text[index] ?? '';
    if (character === '\\') index += 1;
    else if (character === '(') index = parentheses.get(index) ?? text.length;
    else if (') \t\n'.includes(character)) return unescaped(text.slice(start, index));
  }
  return '';
}

function inlineDestinations(text: string): string[] {
  const parentheses = closingBrackets(text, '()');
  const brackets = [...closingBrackets(text, '[]', '\n')].sort(([one], [other]) => one - other);
  return brackets.flatMap(([, close]) => {
    if (text[close + 1] !== '(') return [];
    let start = close + 2;
    while (text[start] === ' ' || text[start] === '\t') start += 1;
    return [inlineDestination(text, start, parentheses)];
  });
}

function referenceDefinitionDestinations(text: string): string[] {
  return text.split(/\r?\n/).flatMap((line) => {
    const open = line.search(/[^ ]/);
    if (open < 0 || open > 3 || line[open] !== '[') return [];
    const close = closingBrackets(line, '[]').get(open);
    if (close === undefined || line[close + 1] !== ':') return [];
    const rest = line.slice(close + 2).replace(/^[ \t]+/, '');
    if (rest.startsWith('<')) return [/^<([^>]*)>/.exec(rest)?.[1] ?? ''];
    return [unescaped(/^\S*/.exec(rest)?.[0] ?? '')];
  });
}

function autoAndBareDestinations(text: string): string[] {
  const found: string[] = [];
  for (const [, inner = ''] of text.matchAll(/<([^<>\s]+)>/g)) {
    if (/^[a-z][a-z0-9+.-]*:/i.test(inner)) found.push(inner);
    else if (/^[^@]+@[^@]+\.[^@]+$/.test(inner)) found.push(`mailto:${inner}`);
  }
  for (const [url] of text.matchAll(/(?<=^|[\s(])(?:https?:)?\/\/[^\s<>\]]*/gm)) {
    found.push(url.replace(/(?<![),.;!?])[),.;!?]+$/, ''));
  }
  return found;
}

/** Returns the targets of all links in a Markdown text. An empty string is a link whose target cannot be read. */
export const inboxMarkdownLinkTargets = (markdown: string): string[] => [
  ...inlineDestinations(markdown),
  ...referenceDefinitionDestinations(markdown),
  ...autoAndBareDestinations(markdown),
];

/** Returns null when all links are allowed. An empty string is also a rejected link. */
export const firstRejectedInboxMarkdownLink = (markdown: string): string | null =>
  inboxMarkdownLinkTargets(markdown).find((link) => !isAllowedInboxLink(link)) ?? null;
