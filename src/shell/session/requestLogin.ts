import { type Href, router } from 'expo-router';
import { intentParamsOf, type LoginIntent, type LoginParams, readIntent } from './loginIntent';

/** Opens the login screen over the one that asks; `reason` tells the user what for. */
export function requestLogin(reason: string, intent?: LoginIntent): void {
  router.push({ pathname: '/(auth)/login', params: { ...intentParamsOf(reason, intent) } });
}

/** Puts the route that was asked for in the login screen's place. False when there is none to go on at. */
export function replayIntent(params: LoginParams): boolean {
  const intent = readIntent(params);
  if (intent) router.replace(intent as Href);
  return intent !== null;
}
