/*
 * Defines the assistants a user can choose: presets shared by all accounts, and assistants stored
 * per account in the backend's state. Both kinds pass through `preset`, which fills in the
 * defaults, and `own` then changes what differs for a user's assistant. `personasOf` joins the two
 * for one account. It keeps disabled presets and the stored instructions, so callers have to
 * filter what they send to a client.
 */
import type { Persona } from '@/core/contract/records/personas';
import { type Account, findSampleUser } from '../../accounts';
import { defineState } from '../../area';
import type { State } from '../../state';

export interface StoredPersona extends Persona {
  /** Placeholder of the empty text field, by locale. */
  inputPlaceholders: Record<string, string>;
  /** Instructions for the model, in assistants that users have created. Never sent to clients. */
  systemPrompt?: string;
}

/**
 * `persona` is spread last, so any field it sets wins over the default. `map` passes the position
 * in the list as `sortOrder`: the first preset gets 0 and the sixth gets 5, so moving an entry
 * changes its order.
 */
const preset = (
  persona: Pick<StoredPersona, 'slug' | 'name' | 'description'> & Partial<StoredPersona>,
  sortOrder: number,
): StoredPersona => ({
  isPreset: true,
  enabled: true,
  sortOrder,
  corpus: null,
  retrievalCapabilities: { depth: 'none', externalTools: [] },
  inputPlaceholders: {},
  ...persona,
});

/** Available to all users. */
export const PRESET_PERSONAS: readonly StoredPersona[] = [
  {
    slug: 'jinglan',
    name: '静澜',
    description: '什么都可以问，回答不着急。',
    retrievalCapabilities: { depth: 'full', externalTools: ['web_search'] },
    inputPlaceholders: { 'zh-Hans': '今天想聊点什么？' },
  },
  {
    slug: 'tea-table',
    name: '茶桌对面',
    description: '只听，偶尔问一句。',
    inputPlaceholders: { 'zh-Hans': '先坐下，慢慢说。' },
  },
  {
    slug: 'archive-guide',
    name: '馆内向导',
    description: '记得每一期节目，帮你找到那一段。',
    retrievalCapabilities: { depth: 'light', externalTools: [] },
    inputPlaceholders: { 'zh-Hans': '想找哪一期、哪一句？' },
  },
  {
    slug: 'old-texts',
    name: '读经人',
    description: '陪你一句一句读，不替你下结论。',
    corpus: { name: '经书', sourceKind: 'scripture' },
    retrievalCapabilities: { depth: 'corpus', externalTools: [] },
    inputPlaceholders: { 'zh-Hans': '把读不懂的那一句放在这里。' },
  },
  {
    slug: 'letters-to-the-night',
    name: '给夜晚的信',
    description: '只用这本书里写过的话回答。',
    corpus: { name: '给夜晚的信', sourceKind: 'owned_book' },
    retrievalCapabilities: { depth: 'corpus', externalTools: [] },
    inputPlaceholders: { 'zh-Hans': '问这本书一个问题。' },
  },
  {
    slug: 'winter-letters',
    name: '冬日来信',
    description: '正在休息，春天再见。',
    enabled: false,
  },
].map(preset);

/**
 * Here the overrides come after the spread, the reverse of `preset`, so they hold whatever
 * `persona` contains. `sortOrder` restarts at 0 for this list and overlaps with the presets'
 * numbers; it orders assistants within one list.
 */
const own = (persona: Pick<StoredPersona, 'slug' | 'name' | 'description'>, sortOrder: number) => ({
  ...preset(persona, sortOrder),
  isPreset: false,
  retrievalCapabilities: { depth: 'light', externalTools: ['web_search'] },
  systemPrompt: '先问我今天读到哪里。再陪我把那一段慢慢说一遍。',
});

/** Created by users, by account ID. */
export const ownPersonas = defineState(({ accounts }) => {
  // The map is keyed by account ID, so the ID is taken from this state's own accounts.
  const lin = findSampleUser(accounts, 'lin');
  const samples = [
    { slug: 'own-night-reading', name: '夜读', description: '睡前陪我读完这一页。' },
    {
      slug: 'own-long-name',
      name: '一个名字很长、长到一行怎么也写不下的散步时说话的伙伴',
      description: '走得慢，说得也慢。',
    },
  ].map(own);
  // Other accounts start without an entry, which `personasOf` reads as an empty list. Adding the
  // first assistant of such an account means storing a new array.
  return new Map<string, StoredPersona[]>([[lin.id, samples]]);
});

/** All assistants that a user can see, presets first. */
export const personasOf = ({ id }: Account, state: State): StoredPersona[] => [
  ...PRESET_PERSONAS,
  ...(ownPersonas(state).get(id) ?? []),
];
