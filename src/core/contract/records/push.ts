/*
 * Describes the user's notification switches and the registration of this installation for push
 * messages. Reading and updating the switches return the same record, so both get the same
 * defaults.
 */
import { flag, or, orNull, type Parsed, record, text, typed } from '../parsers';
import {
  type PUSH_ENVIRONMENTS,
  type PUSH_PLATFORMS,
  PUSH_PREFERENCE_DEFAULTS,
  type PUSH_PROVIDERS_SUPPORTED_V1,
} from '../push';
import type { DomainOperations } from './operationRecords';

/**
 * A switch that is missing or unreadable takes its value from PUSH_PREFERENCE_DEFAULTS, not simply
 * false.
 */
const preferences = record({
  directMessages: or(flag, PUSH_PREFERENCE_DEFAULTS.directMessages),
  platformMessages: or(flag, PUSH_PREFERENCE_DEFAULTS.platformMessages),
  dailyContentUpdates: or(flag, PUSH_PREFERENCE_DEFAULTS.dailyContentUpdates),
  updatedAt: orNull(text),
});
export type PushPreferences = Parsed<typeof preferences>;

/** The data with which the server can send notifications to this installation of the app. */
export interface PushDevice {
  installId: string;
  platform: (typeof PUSH_PLATFORMS)[number];
  provider: (typeof PUSH_PROVIDERS_SUPPORTED_V1)[number];
  token: string;
  /** Only for Apple's service. */
  environment?: (typeof PUSH_ENVIRONMENTS)[number];
  appVersion: string;
  locale?: string;
}

/**
 * An update may name just the switches that change, and not `updatedAt`. The response to a
 * registration is readable whatever its data says: `createdAt` is then null.
 */
export const pushOperations = {
  getPushPreferences: { response: preferences },
  updatePushPreferences: {
    body: typed<Partial<Omit<PushPreferences, 'updatedAt'>>>(),
    response: preferences,
  },
  registerPushDevice: {
    body: typed<PushDevice>(),
    response: or(record({ createdAt: orNull(text) }), { createdAt: null }),
  },
  unregisterPushDevice: {},
} satisfies DomainOperations;
