import type { ManagedDmSettings } from '@/core/contract/records/messaging';
import { defineArea, defineState } from '../../area';
import { invalid } from '../../problems';

const settingsOf = defineState(() => new Map<string, ManagedDmSettings>());

const DEFAULT: ManagedDmSettings = {
  mode: false,
  personaSlug: null,
  modelId: null,
  schedule: { mode: 'always' },
  replyCooldownSeconds: 60,
  dailyCreditCap: null,
  dailyGenerationLimit: 20,
  delegationAcknowledgedAt: null,
};

const isWhole = (value: unknown) => Number.isInteger(value) && Number(value) >= 0;

export const managedReplyArea = defineArea({
  handlers: {
    getManagedDmSettings: ({ account, state }) => settingsOf(state).get(account.id) ?? DEFAULT,

    updateManagedDmSettings({ account, body, state, now }) {
      const { delegationAcknowledged, ...change } = body;
      const next = { ...(settingsOf(state).get(account.id) ?? DEFAULT), ...change };
      if (delegationAcknowledged) next.delegationAcknowledgedAt = new Date(now).toISOString();
      const { replyCooldownSeconds, dailyCreditCap, dailyGenerationLimit } = next;
      const numbers = {
        replyCooldownSeconds,
        dailyCreditCap: dailyCreditCap ?? 0,
        dailyGenerationLimit: dailyGenerationLimit ?? 0,
      };
      const wrong = Object.entries(numbers).filter(([, value]) => !isWhole(value));
      if (wrong.length > 0)
        throw invalid(Object.fromEntries(wrong.map(([name]) => [name, '需要 0 或更大的整数'])));
      if (next.mode === 'auto' && !next.delegationAcknowledgedAt) {
        throw invalid({ delegationAcknowledged: 'is needed for "auto"' });
      }
      settingsOf(state).set(account.id, next);
      return next;
    },
  },
});
