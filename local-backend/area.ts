import type { Handlers } from './operation';
import type { State } from './state';

// biome-ignore lint/suspicious/noExplicitAny: each control has its own argument type, or no argument.
type ControlFunction = (state: State, argument?: any) => unknown;

/** One part of the server: its state, its request handlers, and the controls that tests can call. */
export interface Area<Controls extends Record<string, ControlFunction> = Record<string, ControlFunction>> {
  /** Called when the server starts, to create the sample data. See `defineState`. */
  state?: (state: State) => unknown;
  handlers: Handlers;
  controls?: Controls & Record<string, ControlFunction>;
}

// biome-ignore lint/complexity/noBannedTypes: an area without controls.
export const defineArea = <Controls extends Record<string, ControlFunction> = {}>(area: Area<Controls>) =>
  area;

/**
 * State of an area, separate for each running server: `const notes = defineState(() => createNotes())`, then
 * `notes(state)`.
 */
export function defineState<Data>(create: (state: State) => Data): (state: State) => Data {
  const entries = new WeakMap<State, { data: Data }>();
  return (state) => {
    let entry = entries.get(state);
    if (!entry) {
      entry = { data: create(state) };
      entries.set(state, entry);
    }
    return entry.data;
  };
}
