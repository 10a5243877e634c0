/*
 * Holds the menu of models with their prices in credits and decides which model IDs are accepted.
 * Accounts share one menu; `modelMenuOf` copies it and fills in only the research entry from the
 * account's preferences.
 */
import type { ModelMenu } from '@/core/contract/records/assistant';
import type { Account } from '../../accounts';

/** Replaces a model that is unavailable. */
export const BACKUP_MODEL = 'quill/brook-mini';

/**
 * The backup model is listed through its constant, so a replacement also passes `isModel`.
 */
export const MODEL_MENU: ModelMenu = {
  clusters: [
    {
      label: '日常',
      models: [
        { id: 'quill/river', name: '长河', inputCreditsPerM: 40, outputCreditsPerM: 160 },
        { id: 'quill/brook', name: '小溪', inputCreditsPerM: 12, outputCreditsPerM: 48 },
        { id: BACKUP_MODEL, name: '小溪 · 轻', inputCreditsPerM: 0.5, outputCreditsPerM: 2 },
      ],
    },
    {
      label: '慢想',
      models: [
        { id: 'quill/lake', name: '深湖', inputCreditsPerM: 200, outputCreditsPerM: 1000 },
        {
          id: 'quill/lake-archive',
          name: '深湖 · 长卷版，能一次读完整本书',
          inputCreditsPerM: 360,
          outputCreditsPerM: 1800,
        },
      ],
    },
  ],
  accountDefaultModel: null,
  freeDefault: { model: 'quill/river' },
  deepResearch: null,
};

/** Research is expensive, so it is enabled only for users who have switched it on. */
export const modelMenuOf = ({ preferences }: Account): ModelMenu => ({
  ...MODEL_MENU,
  deepResearch: { enabled: preferences.deepResearchEnabled, averageCredits: 240 },
});

/**
 * Collected once from the menu when the module loads, so a model added to the menu is accepted
 * without a change here.
 */
const models = new Set(MODEL_MENU.clusters.flatMap((cluster) => cluster.models.map(({ id }) => id)));
/**
 * Takes `unknown` because the value comes from a request body; a missing model is refused like a
 * wrong one.
 */
export const isModel = (id: unknown): id is string => typeof id === 'string' && models.has(id);
