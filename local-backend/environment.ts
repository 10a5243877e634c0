import type { HttpBindings } from '@hono/node-server';
import type { State } from './state';
import type { TestConditions } from './testConditions';

/** What every route can access. */
export interface Environment {
  Bindings: HttpBindings;
  Variables: {
    state: State;
    testConditions: TestConditions;
    requestId: string;
    /** The request is logged only if this is set: to an operation ID, an https URL, or null for an unknown path. */
    target: string | null | undefined;
  };
}
