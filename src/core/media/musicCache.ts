import { deleteFile, downloadCacheFile, listCacheDirectory, openableUrl } from '@/core/platform/files';
import type { ZenTrack } from './types';

const DIRECTORY = 'quillspire-music';
const MAX_BYTES = 300 * 1024 * 1024;

interface CachedFile {
  uri: string;
  size: number;
  /** The URL of the file for players and images. */
  url: string;
}

type Files = Pick<ZenTrack, 'uri' | 'artworkUrl'>;

export type MusicCache = ReturnType<typeof createMusicCache>;

function decode(url: string): string {
  try {
    return decodeURI(url);
  } catch {
    return url;
  }
}

/**
 * The query string is left out, because it may change, for example with a signature. Two tracks must not get the same
 * name, so each Chinese character is replaced by three characters of its own.
 */
const nameOf = (url: string) =>
  decode(url.replace(/[?#].*/, ''))
    .replace(/[^\w.-]/gu, (character) =>
      character < '\x7f' ? '_' : (character.codePointAt(0) ?? 0).toString(36),
    )
    .slice(-200);
const namesOf = ({ uri, artworkUrl }: Files) =>
  [uri, artworkUrl].flatMap((url) => (url ? [nameOf(url)] : []));

/**
 * Stores music on the device, so that a repeated playlist is downloaded only once and also plays offline. If anything
 * fails here, the music plays from the network.
 */
export function createMusicCache(maxBytes = MAX_BYTES) {
  const cached = new Map<string, CachedFile>();
  const downloads = new Map<string, Promise<void>>();
  let loading: Promise<void> | undefined;

  const add = async (name: string, { uri, size }: Omit<CachedFile, 'url'>) => {
    cached.set(name, { uri, size, url: await openableUrl(uri) });
  };

  async function remove(name: string) {
    const file = cached.get(name);
    cached.delete(name);
    if (file) await deleteFile(file.uri).catch(() => {});
  }

  /**
   * Deletes first the tracks that will play last. If the oldest were deleted, a playlist that is larger than the cache
   * would never find its next track there.
   */
  async function makeRoom(upcoming: readonly Files[]) {
    const names = upcoming.map(namesOf);
    const inUse = names.slice(0, 2).flat();
    const turnOf = (name: string) => {
      const turn = names.findIndex((ofTrack) => ofTrack.includes(name));
      return turn < 0 ? names.length : turn;
    };
    const lastFirst = [...cached.keys()]
      .filter((name) => !inUse.includes(name))
      .sort((a, b) => turnOf(b) - turnOf(a));
    let bytes = [...cached.values()].reduce((sum, { size }) => sum + size, 0);
    for (const name of lastFirst) {
      if (bytes <= maxBytes) return;
      bytes -= cached.get(name)?.size ?? 0;
      await remove(name);
    }
  }

  async function downloadFile(name: string, url: string, upcoming: readonly Files[]) {
    try {
      await add(name, await downloadCacheFile(`${DIRECTORY}/${name}`, url));
      await makeRoom(upcoming);
    } catch {}
    downloads.delete(name);
  }

  function download(url: string, upcoming: readonly Files[]): Promise<void> {
    const name = nameOf(url);
    if (cached.has(name)) return Promise.resolve();
    const pending = downloads.get(name) ?? downloadFile(name, url, upcoming);
    downloads.set(name, pending);
    return pending;
  }

  const urlOf = (url: string) => cached.get(nameOf(url))?.url ?? url;

  return {
    /** Finds the files that were stored before the app was restarted. */
    load(): Promise<void> {
      loading ??= listCacheDirectory(DIRECTORY)
        .then((files) => Promise.all(files.map((file) => add(file.name, file))))
        .then(
          () => {},
          () => {},
        );
      return loading;
    },

    has: ({ uri }: Files): boolean => cached.has(nameOf(uri)),
    /** The URL of the file on the device, or the original URL if there is none. */
    urlOf: ({ uri }: Files): string => urlOf(uri),

    /** Downloads a track. `upcoming` has the current track, the next one and then the others in their order. */
    async download({ uri, artworkUrl }: Files, upcoming: readonly Files[]): Promise<void> {
      await Promise.all([download(uri, upcoming), artworkUrl && download(artworkUrl, upcoming)]);
    },

    /** Returns the URL of the cover. It is downloaded only once, even if several screens show it. */
    async coverOf(track: Files): Promise<string | null> {
      if (!track.artworkUrl) return null;
      await download(track.artworkUrl, [track]);
      return urlOf(track.artworkUrl);
    },

    /** For a file that does not play. The system may have deleted it. */
    remove: ({ uri }: Files): Promise<void> => remove(nameOf(uri)),
  };
}
