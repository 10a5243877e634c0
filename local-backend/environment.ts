import type { HttpBindings } from '@hono/node-server';
import type { Misbehaviour } from './misbehaviour';
import type { State } from './state';

/** What every route of one running backend can reach. */
export interface Environment {
  Bindings: HttpBindings;
  Variables: {
    state: State;
    misbehaviour: Misbehaviour;
    requestId: string;
    /** Set by the routes whose requests belong in the log: an operation's id, an address, or null for neither. */
    target: string | null | undefined;
  };
}
