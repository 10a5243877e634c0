import type { ManagedDmSettings, ManagedDmSettingsUpdate } from '@/core/contract/records/messaging';
import { normalizeEntry } from '@/core/contract/typedText';

export type ManagedMode = ManagedDmSettings['mode'];

/** The form, as typed by the user. */
export interface ManagedDraft {
  mode: ManagedMode;
  cooldown: string;
  creditCap: string;
  generationLimit: string;
  isAuthorised: boolean;
}

const limitText = (limit: number | null) => (limit === null ? '' : String(limit));

export const draftOf = (settings: ManagedDmSettings): ManagedDraft => ({
  mode: settings.mode,
  cooldown: String(settings.replyCooldownSeconds),
  creditCap: limitText(settings.dailyCreditCap),
  generationLimit: limitText(settings.dailyGenerationLimit),
  isAuthorised: settings.delegationAcknowledgedAt !== null,
});

const numberOf = (text: string) => Number(normalizeEntry(text));

/** Returns why the text of a number field cannot be saved. */
export const describeNumberProblem = (text: string): string | null =>
  Number.isFinite(numberOf(text)) ? null : '请填写有效数字';
const limitOf = (text: string) => (normalizeEntry(text) ? numberOf(text) : null);

/** The request body, or the reason why the form cannot be sent. Its numbers have to be valid. */
export function updateOf(
  { mode, cooldown, creditCap, generationLimit, isAuthorised }: ManagedDraft,
  { personaSlug, modelId, schedule }: ManagedDmSettings,
): { update: ManagedDmSettingsUpdate } | { problem: string } {
  if (mode === 'auto' && !isAuthorised) return { problem: '请先确认托管授权' };
  return {
    update: {
      mode,
      personaSlug,
      modelId,
      schedule,
      replyCooldownSeconds: numberOf(cooldown),
      dailyCreditCap: limitOf(creditCap),
      dailyGenerationLimit: limitOf(generationLimit),
      ...(mode === 'auto' && { delegationAcknowledged: true }),
    },
  };
}

export const hoursOf = ({ mode, startLocal, endLocal }: ManagedDmSettings['schedule']): string =>
  mode === 'always' ? '全天' : `${startLocal ?? ''}–${endLocal ?? ''}`;
