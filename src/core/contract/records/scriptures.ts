import { listOf, name, or, orNull, type Parsed, record, text, typed } from '../parsers';
import type { OwnerDocumentFields } from './documents';
import type { DomainOperations } from './operationRecords';

const about = {
  title: name,
  summary: or(text, ''),
  translator: orNull(name),
  language: or(text, ''),
};

const listItem = record({ slug: text, ...about });
export type ScriptureListItem = Parsed<typeof listItem>;

const page = record({ ...about, title: or(name, ''), contentMd: text, sourceRevisionId: or(text, '') });
export type ScripturePage = Parsed<typeof page>;

export const scriptureOperations = {
  listScripturePages: {
    /** Pages are counted from 1. */
    query: typed<{ page: number; pageSize: number }>(),
    /**
     * An invalid item becomes null instead of being dropped: the app recognises the last page by its number of items.
     */
    response: record({ items: listOf(orNull(listItem)) }),
  },
  getScripturePage: { response: page },
  getScriptureReaderDocument: {
    query: typed<{ contentLocale: string }>(),
    response: typed<OwnerDocumentFields>(),
  },
} satisfies DomainOperations;
