/*
 * Lets a user list, create and revoke API keys, which are kept per account and per running server.
 * A secret exists only while its creation is being answered; the list holds the record with a
 * short prefix. Revoked keys stay in the list, but free a place under the limit.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { API_ACCESS, API_KEY_SCOPES } from '@/core/contract/developerAccess';
import type { DeveloperKey } from '@/core/contract/records/apiKeys';
import { defineArea, defineState } from '../area';
import { HttpProblem, invalid, notFound } from '../problems';

const { keyPrefix: PREFIX, maxActiveKeysPerUser: MAX_ACTIVE } = API_ACCESS;

/** By account ID. Secrets are not stored. */
const keys = defineState(() => new Map<string, DeveloperKey[]>());

export const apiKeyArea = defineArea({
  state: keys,
  handlers: {
    listMyApiKeys: ({ account, state }) => ({
      maxActiveKeys: MAX_ACTIVE,
      items: keys(state).get(account.id) ?? [],
    }),

    createMyApiKey({ account, body, state }) {
      // A missing name and one of spaces both end up empty and are refused.
      const name = String(body.name ?? '').trim();
      if (!name) throw invalid({ name: 'needed' });
      const others = keys(state).get(account.id) ?? [];
      if (others.filter(({ status }) => status === 'active').length >= MAX_ACTIVE) {
        throw new HttpProblem(409, 'API_KEY_LIMIT_REACHED', `at most ${MAX_ACTIVE} active keys`);
      }
      // 24 bytes give exactly 32 base64url characters after the prefix.
      let secret: string | null = `${PREFIX}${randomBytes(24).toString('base64url')}`;
      const created: DeveloperKey = {
        id: randomUUID(),
        name,
        keyPrefix: secret.slice(0, 10),
        status: 'active',
        scopes: [...API_KEY_SCOPES],
      };
      // Newest first.
      keys(state).set(account.id, [created, ...others]);
      // The first call hands out the secret and clears it; a later call returns the same record
      // with `key` null.
      return () => {
        const key = secret;
        secret = null;
        return { ...created, key };
      };
    },

    revokeMyApiKey({ account, param, state }) {
      // Searches just the user's own list, so another user's key is "not found". Revoking twice is
      // harmless.
      const key = keys(state)
        .get(account.id)
        ?.find(({ id }) => id === param('keyId'));
      if (!key) throw notFound('key');
      key.status = 'revoked';
    },
  },
});
