import type { FlagKey } from '@/core/config/flagDefinitions';
import { createAccountEmails } from './accountEmails';
import { type Accounts, createSampleUsers } from './accounts';
import { createDeletions } from './deletions';
import { createObjectStore } from './objectStore';
import { createOutbox } from './outbox';
import { createPasswordCheck } from './passwords';
import { createSessions } from './sessions';
import { createStaticFiles } from './staticFiles';

const DAY_MS = 24 * 60 * 60 * 1000;

export interface StateOptions {
  /** How long the assistant takes for each part of a reply. */
  writingPaceMs?: number;
}

/**
 * What all areas share: accounts, sessions, clock, emails and files. Each area has its other data in a `defineState`.
 */
export function createState({ writingPaceMs = 30 }: StateOptions = {}) {
  let clockAheadMs = 0;
  const now = () => Date.now() + clockAheadMs;

  const sessions = createSessions();
  const outbox = createOutbox();
  const accountEmails = createAccountEmails(outbox);
  const users = createSampleUsers(now());
  const accounts: Accounts = new Map(Object.values(users).map((account) => [account.id, account]));
  const deletions = createDeletions(accounts, sessions);
  deletions.create(users.shen.id, now() - 3 * DAY_MS);
  accountEmails.send('verify', users.wei, now());

  return {
    /** Feature flags that differ from their released values. */
    flags: {} as Partial<Record<FlagKey, boolean>>,
    writingPaceMs,
    now,
    /** How far tests have moved the clock forward. */
    clockAheadMs: () => clockAheadMs,
    advanceClock(ms: number): void {
      clockAheadMs += ms;
    },
    sessions,
    outbox,
    accountEmails,
    staticFiles: createStaticFiles(),
    objectStore: createObjectStore(),
    accounts,
    passwords: createPasswordCheck(),
    deletions,
  };
}

export type State = ReturnType<typeof createState>;
