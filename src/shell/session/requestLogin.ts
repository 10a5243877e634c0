import { type Href, router } from 'expo-router';
import { isActivePage, returnTo } from '@/shell/returnTo';
import { closeWindows } from '@/ui/sheets/openWindows';
import { intentParamsOf, type LoginIntent, type LoginParams, readIntent } from './loginIntent';

// Stands above a password field, so it never comes from the address: anybody can write a link to the login screen.
let waitingReason: string | undefined;

const LOGIN = '/(auth)/login';

/** Opens the login screen over the one that asks; `reason` tells the user what for. Two quick presses open it once. */
export function requestLogin(reason: string, intent?: LoginIntent): void {
  if (isActivePage(LOGIN)) return;
  waitingReason = reason;
  closeWindows();
  router.push({ pathname: LOGIN, params: { ...intentParamsOf(intent) } });
}

/** For the login screen that opens. */
export function takeLoginReason(): string | undefined {
  const reason = waitingReason;
  waitingReason = undefined;
  return reason;
}

/** Goes from the login screen to what was asked for. False when there is nothing to go on at. */
export function replayIntent(params: LoginParams): boolean {
  const intent = readIntent(params);
  if (intent) returnTo(intent as Href, { inPlace: true });
  return intent !== null;
}
