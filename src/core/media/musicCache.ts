import { deleteFile, downloadCacheFile, listCacheDirectory, openableUrl } from '@/core/platform/files';
import type { ZenTrack } from './types';

const DIRECTORY = 'quillspire-music';
const MOST_BYTES = 300 * 1024 * 1024;

interface Kept {
  uri: string;
  size: number;
  /** Where a player or a picture finds it. */
  address: string;
}

type Files = Pick<ZenTrack, 'uri' | 'artworkUrl'>;

export type MusicCache = ReturnType<typeof createMusicCache>;

function readable(url: string): string {
  try {
    return decodeURI(url);
  } catch {
    return url;
  }
}

/**
 * What follows the path, such as a signature, may be another one in each list. Two tracks must not share a name: each
 * Chinese character becomes three signs of its own.
 */
const nameOf = (url: string) =>
  readable(url.replace(/[?#].*/, ''))
    .replace(/[^\w.-]/gu, (sign) => (sign < '\x7f' ? '_' : (sign.codePointAt(0) ?? 0).toString(36)))
    .slice(-200);
const namesOf = ({ uri, artworkUrl }: Files) =>
  [uri, artworkUrl].flatMap((url) => (url ? [nameOf(url)] : []));

/**
 * Music on the device, so that a list that comes round is not downloaded each time, and plays on without a
 * network. When anything fails here, only the saving is lost.
 */
export function createMusicCache(mostBytes = MOST_BYTES) {
  const kept = new Map<string, Kept>();
  const onTheirWay = new Map<string, Promise<void>>();
  let loading: Promise<void> | undefined;

  const keep = async (name: string, { uri, size }: Omit<Kept, 'address'>) => {
    kept.set(name, { uri, size, address: await openableUrl(uri) });
  };

  async function drop(name: string) {
    const file = kept.get(name);
    kept.delete(name);
    if (file) await deleteFile(file.uri).catch(() => {});
  }

  /** What comes round last goes first: if the oldest went, a longer list would never find a track again. */
  async function makeRoom(round: readonly Files[]) {
    const names = round.map(namesOf);
    const inUse = names.slice(0, 2).flat();
    const turnOf = (name: string) => {
      const turn = names.findIndex((ofTrack) => ofTrack.includes(name));
      return turn < 0 ? names.length : turn;
    };
    const lastFirst = [...kept.keys()]
      .filter((name) => !inUse.includes(name))
      .sort((a, b) => turnOf(b) - turnOf(a));
    let bytes = [...kept.values()].reduce((sum, { size }) => sum + size, 0);
    for (const name of lastFirst) {
      if (bytes <= mostBytes) return;
      bytes -= kept.get(name)?.size ?? 0;
      await drop(name);
    }
  }

  async function download(name: string, url: string, round: readonly Files[]) {
    try {
      await keep(name, await downloadCacheFile(`${DIRECTORY}/${name}`, url));
      await makeRoom(round);
    } catch {}
    onTheirWay.delete(name);
  }

  function bring(url: string, round: readonly Files[]): Promise<void> {
    const name = nameOf(url);
    if (kept.has(name)) return Promise.resolve();
    const way = onTheirWay.get(name) ?? download(name, url, round);
    onTheirWay.set(name, way);
    return way;
  }

  const addressOf = (url: string) => kept.get(nameOf(url))?.address ?? url;

  return {
    /** Finds what an earlier run has left. */
    load(): Promise<void> {
      loading ??= listCacheDirectory(DIRECTORY)
        .then((files) => Promise.all(files.map((file) => keep(file.name, file))))
        .then(
          () => {},
          () => {},
        );
      return loading;
    },

    has: ({ uri }: Files): boolean => kept.has(nameOf(uri)),
    /** The file on the device, if it is there. */
    soundOf: ({ uri }: Files): string => addressOf(uri),

    /** Brings a track to the device. The round begins with what plays now and what comes next. */
    async bring({ uri, artworkUrl }: Files, round: readonly Files[]): Promise<void> {
      await Promise.all([bring(uri, round), artworkUrl && bring(artworkUrl, round)]);
    },

    /** One request serves everybody who shows the cover. */
    async coverOf(track: Files): Promise<string | null> {
      if (!track.artworkUrl) return null;
      await bring(track.artworkUrl, [track]);
      return addressOf(track.artworkUrl);
    },

    /** The file does not play: perhaps the system has taken it away. */
    forget: ({ uri }: Files): Promise<void> => drop(nameOf(uri)),
  };
}
