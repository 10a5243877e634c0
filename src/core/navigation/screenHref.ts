import type { Href } from 'expo-router';
import { SCREENS, type ScreenId } from './screens';

type NamesIn<Route> = Route extends `${string}[${infer Name}]${infer Rest}` ? Name | NamesIn<Rest> : never;
type Values<Id extends ScreenId> = Record<NamesIn<(typeof SCREENS)[Id]['route']>, string | number>;
/** The parameters in the route of a screen. */
export type ScreenParams<Id extends ScreenId> =
  Partial<Values<Id>> extends Values<Id> ? [params?: Values<Id>] : [params: Values<Id>];

/** The address of a screen: `screenHref('WIKI_READER', { slug })`. */
export function screenHref<Id extends ScreenId>(screenId: Id, ...[params]: ScreenParams<Id>): Href {
  return Object.entries<string | number>(params ?? {}).reduce<string>(
    (route, [name, value]) => route.replace(`[${name}]`, () => encodeURIComponent(value)),
    SCREENS[screenId].route,
  ) as Href;
}
