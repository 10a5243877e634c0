import { cursor, id, listOf, name, number, optional, or, type Parsed, record, text, typed } from '../parsers';
import { ownerDocumentFields } from './documents';
import type { DomainOperations } from './operationRecords';

/** "concept", "entity" or "synthesis". The server may add further types. */
const pageType = or(text, '');

const card = record({
  id,
  slug: text,
  title: name,
  summary: or(text, ''),
  /** The passage in which the search has found its words. */
  snippet: optional(text),
  pageType,
});
export type WikiPageCard = Parsed<typeof card>;

const detail = record({
  page: record({
    id,
    title: or(name, ''),
    summary: or(text, ''),
    contentMd: or(text, ''),
    pageType,
    /** ISO 8601. */
    updatedAt: or(text, ''),
  }),
  references: or(listOf(record({ id, footnoteLabel: optional(text), targetTitle: text })), []),
  related: or(listOf(record({ id, slug: text, title: name })), []),
  ...ownerDocumentFields,
});
export type WikiPageDetail = Parsed<typeof detail>;

/** A page, the pages around it, and the links between them. */
const graph = record({
  nodes: listOf(record({ id, slug: text, title: name })),
  edges: or(
    listOf(
      record({
        id,
        sourcePageId: id,
        targetPageId: id,
        referenceType: optional(text),
        footnoteLabel: optional(text),
      }),
    ),
    [],
  ),
});
export type WikiPageGraph = Parsed<typeof graph>;

interface WikiQuery {
  /** Words to search for, also in the text of the pages. */
  query?: string;
  pageType?: string;
  cursor?: string;
  limit?: number;
}

export const wikiOperations = {
  listWikiPages: {
    query: typed<WikiQuery>(),
    response: record({ items: listOf(card), nextCursor: cursor }),
  },
  getWikiPage: { response: detail },
  getWikiPageGraph: { response: graph },
  getPublicWikiSummary: {
    response: record({
      totalFreePages: number,
      byType: record({ concept: or(number, 0), entity: or(number, 0), synthesis: or(number, 0) }),
    }),
  },
} satisfies DomainOperations;
