import { existsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { PUBLIC_FILES_HOST } from '@/core/contract/origins';
import { fileContent } from './bytes';

const MEDIA = join(__dirname, 'media');

export type Content = Blob | (() => Blob | Promise<Blob>);

/** A file of media/, to be served at another URL, too. */
export const mediaFile = (name: string) => () => fileContent(join(MEDIA, name));
export const mediaSize = (name: string): number => statSync(join(MEDIA, name)).size;
/** Every file of media/ is always served at this URL. */
export const mediaUrl = (name: string) => `https://${PUBLIC_FILES_HOST}/media/${name}`;

/** The files of the static hosts, by https URL without the query. */
export function createStaticFiles() {
  const contents = new Map<string, { content: Content; until: number }>();

  return {
    /** After the time `until`, in epoch milliseconds, the URL responds with 403. */
    put(url: string, content: Content, until = Number.POSITIVE_INFINITY): void {
      contents.set(url, { content, until });
    },

    /** The content, or the status of the error. */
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

export type StaticFiles = ReturnType<typeof createStaticFiles>;
