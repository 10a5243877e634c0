import {
  DEFAULT_READER_SETTINGS,
  normalizeReaderSettings,
  readerCanvasSelectionColors,
} from './readerSettings';
import type { ReaderSettings } from './settings';

test.each<[string, unknown, Partial<ReaderSettings>]>([
  ['nothing', undefined, {}],
  ['an array', [1, 2], {}],
  ['sizes between the options', { fontSize: 22, lineHeight: 1.6 }, { fontSize: 24, lineHeight: 1.5 }],
  ['a size below the smallest', { fontSize: 3, letterSpacing: '0.05' }, { fontSize: 14 }],
  [
    'the first version',
    { theme: 'warm', lineHeightRatio: 2, paragraphSpacing: 'tight' },
    { background: 'last-straw', lineHeight: 2 },
  ],
  ['dark text on a dark page', { background: 'noir', textColor: 'dark-noir' }, { textColor: 'auto' }],
  ['names of object methods', { background: 'toString', theme: 'constructor' }, {}],
  ['a custom font that the user has not chosen', { fontId: 'tsanger-yumo', fontSelection: 'default' }, {}],
  [
    'a custom font that the user has chosen',
    { fontId: 'tsanger-yumo', fontSelection: 'explicit' },
    { fontId: 'tsanger-yumo', fontSelection: 'explicit' },
  ],
])('%s becomes valid settings', (_, stored, expected) => {
  expect(normalizeReaderSettings(stored)).toEqual({ ...DEFAULT_READER_SETTINGS, ...expected });
});

test.each([
  ['peek-a-blue', 'auto', '#141414', 'rgba(20, 20, 20, 0.28)'],
  ['sooty', 'auto', '#faf9f5', 'rgba(250, 249, 245, 0.28)'],
  ['sooty', 'dark-soft', '#faf9f5', 'rgba(250, 249, 245, 0.28)'],
  ['salt', 'dark-soft', '#393836', 'rgba(57, 56, 54, 0.28)'],
] as const)('on %s the text colour "%s" is %s', (background, textColor, ink, selection) => {
  expect(readerCanvasSelectionColors({ background, textColor })).toMatchObject({ ink, selection });
});
