import { createAccounts } from './areas/auth';
import { createObjectStore } from './objectStore';
import { createOutbox } from './outbox';
import { createSessions } from './sessions';
import { createShelf } from './shelf';

/** What the server remembers: sample content at every start, then whatever callers make of it. */
export function createState() {
  return {
    sessions: createSessions(),
    outbox: createOutbox(),
    shelf: createShelf(),
    objectStore: createObjectStore(),
    accounts: createAccounts(),
  };
}

export type State = ReturnType<typeof createState>;
