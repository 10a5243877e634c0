import type { Persona } from '@/core/contract/records/personas';

const LABELS = {
  builtin: '内置',
  scripture: '经书助理',
  ebook: 'Vello 电子书助理',
  mine: '我的助理',
} as const;
type GroupKey = keyof typeof LABELS;

export interface PersonaGroup {
  key: GroupKey;
  label: string;
  personas: Persona[];
}

function groupOf({ isPreset, corpus }: Persona): GroupKey {
  if (!isPreset) return 'mine';
  if (corpus?.sourceKind === 'scripture') return 'scripture';
  return corpus?.sourceKind === 'owned_book' ? 'ebook' : 'builtin';
}

/** Groups and sorts the personas. The user's own group is included even when it is empty. */
export function groupPersonas(personas: readonly Persona[]): PersonaGroup[] {
  const sorted = [...personas].sort((a, b) => a.sortOrder - b.sortOrder || a.name.localeCompare(b.name));
  return (Object.keys(LABELS) as GroupKey[])
    .map((key) => ({ key, label: LABELS[key], personas: sorted.filter((each) => groupOf(each) === key) }))
    .filter((group) => group.key === 'mine' || group.personas.length > 0);
}

const DEPTHS = new Map([
  ['light', '检索'],
  ['full', '检索'],
  ['corpus', '书'],
]);
const TOOLS = new Map([['web_search', '联网']]);

/** Short labels for the sources that the persona can use. */
export function capabilityBadges({ retrievalCapabilities: { depth, externalTools } }: Persona): string[] {
  const known = DEPTHS.get(depth);
  return [...(known ? [known] : []), ...externalTools.map((tool) => TOOLS.get(tool) ?? tool)];
}
