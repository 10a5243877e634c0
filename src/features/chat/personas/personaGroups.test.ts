import type { Persona } from '@/core/contract/records/personas';
import { capabilityBadges, groupPersonas } from './personaGroups';

const persona = (name: string, about: Partial<Persona> = {}): Persona => ({
  slug: name,
  name,
  description: '',
  isPreset: true,
  enabled: true,
  sortOrder: 0,
  corpus: null,
  retrievalCapabilities: { depth: 'none', externalTools: [] },
  ...about,
});
const from = (sourceKind: string) => ({ corpus: { name: '', sourceKind } });

test.each<[Persona[], Record<string, string[]>]>([
  [[], { mine: [] }],
  [
    [
      persona('b', { sortOrder: 1 }),
      persona('d'),
      persona('c'),
      persona('a', { sortOrder: -1 }),
      persona('film', from('film')),
      persona('book', from('owned_book')),
      persona('sutra', from('scripture')),
      persona('own', { ...from('scripture'), isPreset: false }),
    ],
    { builtin: ['a', 'c', 'd', 'film', 'b'], scripture: ['sutra'], ebook: ['book'], mine: ['own'] },
  ],
])('the directory groups %#', (personas, expected) => {
  const groups = groupPersonas(personas).map(({ key, personas }) => [key, personas.map(({ name }) => name)]);
  expect(groups).toEqual(Object.entries(expected));
});

test.each([
  ['none', ['web_search', 'calendar'], ['联网', 'calendar']],
  ['light', [], ['检索']],
  ['full', ['web_search'], ['检索', '联网']],
  ['corpus', [], ['书']],
  ['constructor', ['toString'], ['toString']],
])('the labels for depth %s with %j are %j', (depth, externalTools, expected) => {
  expect(capabilityBadges(persona('a', { retrievalCapabilities: { depth, externalTools } }))).toEqual(
    expected,
  );
});
