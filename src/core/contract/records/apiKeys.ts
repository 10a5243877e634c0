// The keys with which users' own programs can call the server.

import { id, listOf, name, number, or, orNull, type Parsed, record, text, typed } from '../parsers';
import type { DomainOperations } from './operationRecords';

const key = {
  id,
  name: or(name, ''),
  /** The first characters of the secret. */
  keyPrefix: or(text, ''),
  /** "active", or the reason why the key no longer works. */
  status: or(text, ''),
  scopes: or(listOf(text), []),
};
const developerKey = record(key);
export type DeveloperKey = Parsed<typeof developerKey>;
const developerKeyList = record({ maxActiveKeys: or(number, 5), items: listOf(developerKey) });
export type DeveloperKeyList = Parsed<typeof developerKeyList>;

export const apiKeyOperations = {
  listMyApiKeys: { response: developerKeyList },
  createMyApiKey: {
    body: typed<{ name: string }>(),
    /** Only the first response contains the secret. A retry does not return it again. */
    response: record({ ...key, id: or(id, ''), key: orNull(text) }),
  },
  revokeMyApiKey: {},
} satisfies DomainOperations;
