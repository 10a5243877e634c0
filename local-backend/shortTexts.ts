import { readFileSync } from 'node:fs';
import { join } from 'node:path';

export interface ShortText {
  title: string;
  /** In parentheses after the title. */
  slug: string;
  /** The quote below the title. */
  summary: string;
  translator: string | null;
  body: string;
}

const PARTS = /^(.+?)(?: \((.+)\))?\n+(?:> (.+)\n+)?(?:[译譯]者：(.+)\n+)?([\s\S]+)$/;

/** Reads a file that contains many texts, each below its own heading. */
export function readShortTexts(...path: string[]): ShortText[] {
  const file = readFileSync(join(__dirname, ...path), 'utf8');
  return file
    .split(/^# /m)
    .slice(1)
    .map((text) => {
      const [, title = '', slug = '', summary = '', translator = null, body = ''] = PARTS.exec(text) ?? [];
      return { title, slug, summary, translator, body: body.trim() };
    });
}
