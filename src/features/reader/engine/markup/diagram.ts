import { withoutReferences } from '@/core/content/characterReferences';
import type { ReaderMermaidDiagram } from '../block';
import { bareText } from './bareText';

const MAX_SOURCE_LENGTH = 16_384;
const MAX_EDGES = 24;
const HEADER = /^(?:flowchart|graph)\s+(LR|RL|TB|BT)$/i;
const ARROW = /-->|---|==>/;
const NODE = /^([\w-]+)(?:\s*[[(]{1,2}([^\])}]+)[\])}]{1,2})?$/;

/** Parses a flowchart of plain boxes and arrows. Of any other diagram, only the source is kept. */
export function parseMermaid(body: string): ReaderMermaidDiagram {
  const source = body.slice(0, MAX_SOURCE_LENGTH);
  const [header = '', ...lines] = source
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '');
  const direction = (HEADER.exec(header)?.[1]?.toUpperCase() ?? null) as
    | ReaderMermaidDiagram['direction']
    | null;
  const unsupported = { direction: direction ?? 'TB', edges: [], supported: false, source };
  if (!direction) return unsupported;

  const labels = new Map<string, string>();
  const readNode = (text: string): string | null => {
    const [, id, label] = NODE.exec(text.trim()) ?? [];
    if (!id) return null;
    const words = withoutReferences(bareText((label ?? '').replace(/^["']|["']$/g, ''))).trim();
    if (words !== '') labels.set(id, words);
    return id;
  };
  // The label of a box may follow in a later line.
  const labelOf = (id: string) => labels.get(id) ?? id;

  const edges: ReaderMermaidDiagram['edges'] = [];
  for (const line of lines) {
    const at = line.slice(1).search(ARROW) + 1;
    const target = line.slice(at + 3).trimStart();
    const labelEnd = target.startsWith('|') ? target.indexOf('|', 1) : -1;
    const from = at > 0 ? readNode(line.slice(0, at)) : null;
    const to = readNode(target.slice(labelEnd + 1));
    if (from === null || to === null) return unsupported;
    edges.push({ from, to });
  }
  return {
    direction,
    edges: edges.map(({ from, to }) => ({ from: labelOf(from), to: labelOf(to) })),
    supported: edges.length > 0 && edges.length <= MAX_EDGES,
    source,
  };
}
