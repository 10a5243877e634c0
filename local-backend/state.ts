import { createAccounts } from './areas/auth';
import { publishBooks } from './areas/books';
import { publishTranscripts } from './areas/transcripts';
import { createZenTracks } from './areas/zen';
import { createObjectStore } from './objectStore';
import { createOutbox } from './outbox';
import { createSessions } from './sessions';
import { createShelf } from './shelf';

/** What the server remembers: sample content at every start, then whatever callers make of it. */
export function createState() {
  const shelf = createShelf();
  publishBooks(shelf);
  publishTranscripts(shelf);
  return {
    sessions: createSessions(),
    outbox: createOutbox(),
    shelf,
    objectStore: createObjectStore(),
    accounts: createAccounts(),
    zenTracks: createZenTracks(),
  };
}

export type State = ReturnType<typeof createState>;
