import { PUSH_PREFERENCE_DEFAULTS } from '@/core/contract/push';
import type { PushDevice, PushPreferences } from '@/core/contract/records/push';
import { defineArea, defineState } from '../area';
import { invalid } from '../problems';

interface Registration extends PushDevice {
  ownerId: string;
  createdAt: string;
}

/** By install ID: a device belongs to the user who signed in on it last. */
const devices = defineState(() => new Map<string, Registration>());
/** By account ID. Missing until the user changes a setting. */
const preferences = defineState(() => new Map<string, PushPreferences>());

const isSwitch = (name: string) => name in PUSH_PREFERENCE_DEFAULTS;

export const pushArea = defineArea({
  handlers: {
    registerPushDevice({ account, body, state, now }) {
      if (!body.installId || !body.token) throw invalid({ token: 'required' });
      const existing = devices(state).get(body.installId);
      const createdAt = existing?.ownerId === account.id ? existing.createdAt : new Date(now).toISOString();
      devices(state).set(body.installId, { ...body, ownerId: account.id, createdAt });
      return { createdAt };
    },

    /** Succeeds even if the device is not registered, or belongs to another user by now. */
    unregisterPushDevice({ account, param, state }) {
      const installId = param('installId');
      if (devices(state).get(installId)?.ownerId === account.id) devices(state).delete(installId);
    },

    getPushPreferences: ({ account, state }) =>
      preferences(state).get(account.id) ?? { ...PUSH_PREFERENCE_DEFAULTS, updatedAt: null },

    updatePushPreferences({ account, body, state, now }) {
      const wrong = Object.entries(body).find(
        ([name, value]) => !isSwitch(name) || typeof value !== 'boolean',
      );
      if (wrong) throw invalid({ [wrong[0]]: 'unknown' });
      const before = preferences(state).get(account.id) ?? PUSH_PREFERENCE_DEFAULTS;
      const after = { ...before, ...body, updatedAt: new Date(now).toISOString() };
      preferences(state).set(account.id, after);
      return after;
    },
  },
  controls: {
    /** The devices that receive notifications, and their users. */
    pushDevices: (state) =>
      [...devices(state).values()].map(({ ownerId, token }) => ({
        email: state.accounts.get(ownerId)?.email,
        token,
      })),
  },
});
