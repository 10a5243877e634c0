import { existsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { PUBLIC_FILES_HOST } from '@/core/contract/origins';
import { fileContent } from './bytes';

const MEDIA = join(__dirname, 'media');

export type Content = Blob | (() => Blob | Promise<Blob>);

/** A sample clip, track or picture of the folder media/. */
export const mediaFile = (name: string) => () => fileContent(join(MEDIA, name));
export const mediaSize = (name: string): number => statSync(join(MEDIA, name)).size;
/** The address under which every file of the folder media/ can be fetched. */
export const mediaUrl = (name: string) => `https://${PUBLIC_FILES_HOST}/media/${name}`;

/** What the static hosts hold, by whole https address without its query. */
export function createShelf() {
  const contents = new Map<string, { content: Content; until: number }>();

  return {
    /** With `until`, a moment in milliseconds, the address is refused from then on. */
    put(url: string, content: Content, until = Number.POSITIVE_INFINITY): void {
      contents.set(url, { content, until });
    },

    /** A content, or the status that says why there is none. */
    async get(url: string, now: number): Promise<Blob | 403 | 404> {
      const name = url.split('/media/')[1] ?? '';
      if (
        url === mediaUrl(name) &&
        /^[\w-]+\.(mp4|m4a|jpg|png)$/.test(name) &&
        existsSync(join(MEDIA, name))
      ) {
        return fileContent(join(MEDIA, name));
      }
      const entry = contents.get(url);
      if (!entry) return 404;
      if (entry.until <= now) return 403;
      return typeof entry.content === 'function' ? entry.content() : entry.content;
    },
  };
}

export type Shelf = ReturnType<typeof createShelf>;
