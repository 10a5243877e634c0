import type { HttpBindings } from '@hono/node-server';
import type { Misbehaviour } from './misbehaviour';
import type { State } from './state';

/** What every route can access. */
export interface Environment {
  Bindings: HttpBindings;
  Variables: {
    state: State;
    misbehaviour: Misbehaviour;
    requestId: string;
    /** The request is logged only if this is set: to an operation ID, an https URL, or null for an unknown path. */
    target: string | null | undefined;
  };
}
