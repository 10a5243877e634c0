import type { Handlers } from './operation';
import type { State } from './state';

// biome-ignore lint/suspicious/noExplicitAny: every control has an argument of its own, or none.
type ControlVerb = (state: State, argument?: any) => unknown;

/** A part of the server: what it remembers, what it answers, and what tests can make happen in it. */
export interface Area<Controls extends Record<string, ControlVerb> = Record<string, ControlVerb>> {
  /** Made with `remember`, and called once when a server starts. */
  state?: (state: State) => unknown;
  handlers: Handlers;
  controls?: Controls & Record<string, ControlVerb>;
}

// biome-ignore lint/complexity/noBannedTypes: an area without controls.
export const defineArea = <Controls extends Record<string, ControlVerb> = {}>(area: Area<Controls>) => area;

/** What one area remembers on each server: `const notes = remember(() => createNotes())`, then `notes(state)`. */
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
