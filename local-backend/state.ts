import { type Accounts, createSamplePeople } from './accounts';
import { publishBooks } from './areas/books';
import { publishTranscripts } from './areas/transcripts';
import { publishVideos } from './areas/videoArchive';
import { createVideoAudience } from './areas/videos';
import { createZenTracks } from './areas/zen';
import { createDeletions } from './deletions';
import { createLetters } from './letters';
import { createObjectStore } from './objectStore';
import { createOutbox } from './outbox';
import { createPasswordCheck } from './passwords';
import { createSessions } from './sessions';
import { createShelf } from './shelf';

const DAY_MS = 24 * 60 * 60 * 1000;

/** What the server remembers: sample content at every start, then whatever callers make of it. */
export function createState() {
  const shelf = createShelf();
  publishBooks(shelf);
  publishTranscripts(shelf);

  let clockAheadMs = 0;
  const now = () => Date.now() + clockAheadMs;

  const sessions = createSessions();
  const outbox = createOutbox();
  const letters = createLetters(outbox);
  const people = createSamplePeople(now());
  const accounts: Accounts = new Map(Object.values(people).map((account) => [account.id, account]));
  const deletions = createDeletions(accounts, sessions);
  deletions.file(people.shen.id, now() - 3 * DAY_MS);
  letters.send('verify', people.wei, now());

  return {
    now,
    advanceClock(ms: number): void {
      clockAheadMs += ms;
    },
    sessions,
    outbox,
    letters,
    shelf,
    objectStore: createObjectStore(),
    accounts,
    passwords: createPasswordCheck(),
    deletions,
    videos: publishVideos(shelf),
    audience: createVideoAudience(),
    zenTracks: createZenTracks(),
  };
}

export type State = ReturnType<typeof createState>;
