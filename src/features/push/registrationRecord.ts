import { INVALID, nullable, number, orNull, type Read, record, text } from '@/core/contract/read';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';

const registration = record({
  /** Whose registration of which installation it is. */
  scope: text,
  /** Of what the server was told last; null when it has confirmed that it sends nothing here. */
  fingerprint: nullable(text),
  /** When the server has confirmed that, in epoch milliseconds. */
  lastSuccessAt: number,
  /** Since when the server knows this device, in its own words. */
  serverCreatedAt: orNull(text),
  lastRotationAt: orNull(number),
});
export type Registration = Read<typeof registration>;

/** What the server has last confirmed about this device. */
export const registrationRecord = createDeviceRecord<Registration | null>({
  key: DEVICE_KEYS.pushRegistration,
  empty: null,
  read(stored) {
    const read = registration(stored);
    return read === INVALID ? null : read;
  },
});

const FNV_PRIME = 16_777_619;

function fnv1a(value: string, seed: number): string {
  let hash = seed;
  for (let index = 0; index < value.length; index++) {
    hash = Math.imul(hash ^ value.charCodeAt(index), FNV_PRIME);
  }
  return (hash >>> 0).toString(16).padStart(8, '0');
}

/** Says whether two texts differ, and keeps no token readable on the device. It guards nothing. */
export const registrationDigest = (value: string): string =>
  fnv1a(value, 2_166_136_261) + fnv1a(value, 2 ** 31 - 1);
