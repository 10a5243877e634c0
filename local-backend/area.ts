import type { Handlers } from './operation';
import type { State } from './state';

// biome-ignore lint/suspicious/noExplicitAny: each control has its own argument type, or no argument.
type ControlVerb = (state: State, argument?: any) => unknown;

/** One part of the server: its state, its request handlers, and the controls that tests can call. */
export interface Area<Controls extends Record<string, ControlVerb> = Record<string, ControlVerb>> {
  /** Called when the server starts, to create the sample data. See `defineState`. */
  state?: (state: State) => unknown;
  handlers: Handlers;
  controls?: Controls & Record<string, ControlVerb>;
}

// biome-ignore lint/complexity/noBannedTypes: an area without controls.
export const defineArea = <Controls extends Record<string, ControlVerb> = {}>(area: Area<Controls>) => area;

/**
 * State of an area, separate for each running server: `const notes = defineState(() => createNotes())`, then
 * `notes(state)`.
 */
export function remember<Own>(create: (state: State) => Own): (state: State) => Own {
  const known = new WeakMap<State, { own: Own }>();
  return (state) => {
    let entry = known.get(state);
    if (!entry) {
      entry = { own: create(state) };
      known.set(state, entry);
    }
    return entry.own;
  };
}
