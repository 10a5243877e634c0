import AsyncStorage from '@react-native-async-storage/async-storage';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createFields } from './createFields';

type Listener = (before: string | null, after: string | null) => void;
let mockListeners: [string, Listener][] = [];
jest.mock('@/core/platform/otherTabs', () => ({
  onWrittenInOtherTab: (key: string, listener: Listener) => mockListeners.push([key, listener]),
}));

const KEYS = [DEVICE_KEYS.messageDrafts, `${DEVICE_KEYS.messageDrafts}:sent`];
const readStorage = () => Promise.all(KEYS.map((key) => AsyncStorage.getItem(key)));
const settle = () => new Promise(setImmediate);

/** Opens the app in a new browser tab, with one field. */
function openTab() {
  mockListeners = [];
  const fields = createFields({ key: DEVICE_KEYS.messageDrafts, texts: ['text'], getUserId: () => 'lin' });
  let close = fields.openField('chat');
  const steps: Record<string, (text: string) => unknown> = {
    types: (text) => fields.write('chat', text ? { text } : null),
    sends: () => fields.submit('chat'),
    /** The server has the oldest sent text. */
    delivers: () => fields.remove('chat', fields.field('chat').sent[0]?.draft.key ?? ''),
    reopens() {
      close();
      close = fields.openField('chat');
    },
    signsOut: () => fields.deleteAll(),
  };
  return {
    steps,
    listeners: mockListeners,
    load: fields.load,
    texts: () =>
      [fields.get('chat')?.text, ...fields.field('chat').sent.map(({ draft }) => draft.text)].join(),
  };
}

async function run(script: string) {
  const tabs = new Map<string, ReturnType<typeof openTab>>();
  for (const step of script.split(', ')) {
    const [name = '', verb = '', text = ''] = step.split(' ');
    const before = await readStorage();
    if (verb === 'opens') tabs.set(name, openTab());
    else tabs.get(name)?.steps[verb]?.(text);
    await settle();
    const after = await readStorage();
    for (const [other, { listeners, load }] of tabs) {
      for (const [key, listener] of other === name ? [] : listeners) {
        const index = KEYS.indexOf(key);
        if (before[index] !== after[index]) listener(before[index] ?? null, after[index] ?? null);
      }
      // The outbox loads the stored texts before each delivery. When the user presses "send", they are not loaded yet.
      if (verb !== 'sends') await load();
    }
    await settle();
  }
  await Promise.all([...tabs.values()].map((tab) => tab.load()));
  return [...tabs.values()].map((tab) => tab.texts());
}

beforeEach(() => AsyncStorage.clear());

test.each([
  // The steps; then for each tab the text in the field, and the texts being sent.
  ['A opens, B opens, A types 甲, B types 乙', '甲', '乙'],
  // The field is empty in B, where closing it deletes nothing.
  ['A opens, B opens, A types 甲, B types', '甲', ''],
  ['A opens, B opens, A types 甲, B types 乙, B sends', '甲,乙', ',乙'],
  ['A opens, B opens, A types 甲, B types 乙, B sends, A sends', ',乙,甲', ',乙,甲'],
  ['A opens, B opens, A types 甲, B types 乙, B sends, B delivers, A opens', '甲', ''],
  ['A opens, B opens, A types 甲, B types 乙, A sends, A delivers, B opens', '', '乙'],
  ['A opens, B opens, A types 甲, A sends, B types 乙, A delivers, A reopens', '乙', '乙'],
  // Both tabs have the same text.
  ['A opens, A types 甲, B opens, B sends', ',甲', ',甲'],
  ['A opens, A types 甲, B opens, B types 甲乙, B sends, B delivers', '甲', ''],
  ['A opens, B opens, A types 甲, B types 乙, B signsOut', '', ''],
])('%s', async (script, ...expected) => {
  expect(await run(script)).toEqual(expected);
});
