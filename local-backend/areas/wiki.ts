/*
 * Serves a small wiki from memory: a list with search, single pages, the links around a page and a
 * public count. The pages are built once when the module loads, from two handwritten entries and
 * the short texts of three files, and are not changed afterwards. Links are stored as titles, and
 * both the related pages and the graph are derived from them at each request. What a caller sees
 * depends on pagesFor and findPage, which hold back the pages that require a sign-in.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { WikiPageCard, WikiPageDetail } from '@/core/contract/records/wiki';
import type { Account } from '../accounts';
import { defineArea } from '../area';
import { projectMarkdown } from '../plainText';
import { HttpProblem, notFound } from '../problems';
import { readShortTexts } from '../shortTexts';
import { captureOf, revisedText } from './captures';

/**
 * Leaves out the snippet, which depends on the search and is made for each request.
 */
interface Page extends Omit<WikiPageCard, 'snippet'> {
  updatedAt: string;
  contentMd: string;
  references: WikiPageDetail['references'];
  /**
   * Links go by title, not by slug or ID. A title without a page may stay here: it gives no
   * related page and no edge.
   */
  linkedTitles: string[];
  /** Only for signed-in users. */
  requiresSignIn: boolean;
}

/**
 * The order of the files is the order in which the kinds follow each other in textPages.
 */
const KINDS = { 'concepts.md': 'concept', 'things.md': 'entity', 'ways.md': 'synthesis' };
/**
 * Compared with the whole title. If one of these pages gets a new title in its file, it has to
 * change here too, or the page no longer requires a sign-in.
 */
const SIGN_IN_REQUIRED = ['给房间减东西', '重新开始'];
/**
 * The lazy group keeps two links on one line apart: [[次序]]和[[水温]] gives 次序 and 水温. matchAll throws
 * without the g flag.
 */
const LINK = /\[\[(.+?)\]\]/g;
/**
 * The update time of the first page. Each page after it is two days older, which keeps the list
 * sorted.
 */
const FIRST_DAY = Date.parse('2026-03-02T09:00:00+09:00');
const DAY_MS = 24 * 60 * 60 * 1000;
const PAGE_SIZE = 20;
/** A search for this never ends: every page returns the same cursor. */
const ENDLESS_QUERY = '兜圈子';

const FIRST_PAGE: Omit<Page, 'updatedAt'> = {
  id: 'w0',
  slug: 'pao-cha',
  title: '泡茶的次序',
  summary: '先后不乱，手就不乱。水温、时间，和最容易被省掉的一步。',
  pageType: 'concept',
  contentMd: readFileSync(join(__dirname, '..', 'wiki', 'pao-cha.md'), 'utf8'),
  references: [
    { id: 'r1', footnoteLabel: '1', targetTitle: '水为什么会早开' },
    { id: 'r2', footnoteLabel: '2', targetTitle: '看茶叶下沉' },
  ],
  linkedTitles: ['次序', '水温', '茶壶', '等待'],
  requiresSignIn: false,
};

/** Contains all kinds of formatting, also what the app cannot show completely. */
const LAST_PAGE: Omit<Page, 'updatedAt'> = {
  id: 'w-last',
  slug: 'cha-hui',
  title: '茶会的准备',
  summary: '五六个人喝茶，比一个人喝要多想几步。',
  pageType: 'synthesis',
  contentMd: readFileSync(join(__dirname, '..', 'wiki', 'cha-hui.md'), 'utf8'),
  references: [
    { id: 'r3', footnoteLabel: '1', targetTitle: '先淡后浓' },
    { id: 'r4', footnoteLabel: '2', targetTitle: '猜水什么时候开' },
  ],
  linkedTitles: ['泡茶的次序', '茶壶'],
  requiresSignIn: false,
};

/**
 * PAGES picks from this list in steps of 19, modulo its length. That reaches each page exactly
 * once only while the length is not a multiple of 19; otherwise some pages would appear several
 * times and others not at all.
 */
const textPages = Object.entries(KINDS).flatMap(([file, pageType]) =>
  readShortTexts('wiki', file).map(({ title, slug, summary, body }) => {
    // The set keeps the order of the first mention and drops repeats, so the references are
    // numbered in reading order. The brackets are removed from contentMd below, which is why the
    // links have to be collected from the body.
    const linkedTitles = [...new Set(Array.from(body.matchAll(LINK), ([, name = '']) => name))];
    return {
      slug,
      title,
      summary,
      pageType,
      contentMd: `# ${title}\n\n${body.replace(LINK, '$1')}\n`,
      references: linkedTitles.map((targetTitle, index) => ({ id: `${slug}-${index + 1}`, targetTitle })),
      linkedTitles,
      requiresSignIn: SIGN_IN_REQUIRED.includes(title),
    };
  }),
);

/** Latest update first. */
const PAGES: Page[] = [
  FIRST_PAGE,
  // The pages are grouped by kind. This order mixes the kinds.
  ...textPages.map((_, index) => ({
    id: `w${index + 1}`,
    ...(textPages[(index * 19) % textPages.length] as (typeof textPages)[0]),
  })),
  LAST_PAGE,
].map((page, index) => ({ ...page, updatedAt: new Date(FIRST_DAY - index * 2 * DAY_MS).toISOString() }));

/**
 * The list, the related pages, the graph and the public count all take their pages from here, so a
 * page that requires a sign-in appears in none of them for a signed-out caller.
 */
const pagesFor = (caller: Account | null) => PAGES.filter(({ requiresSignIn }) => caller || !requiresSignIn);

/**
 * A page that exists but requires a sign-in is answered with 401 and not as missing, so the app
 * can tell the two cases apart.
 */
function findPage(slug: string, caller: Account | null): Page {
  const page = PAGES.find((each) => each.slug === slug);
  if (!page) throw notFound('page');
  if (page.requiresSignIn && !caller) throw new HttpProblem(401, 'UNAUTHORIZED', 'sign in to read this page');
  return page;
}

/** The pages that this page links to, and those that link to it. */
const linkedPagesOf = (page: Page, caller: Account | null) =>
  pagesFor(caller).filter(
    ({ title, linkedTitles }) => page.linkedTitles.includes(title) || linkedTitles.includes(page.title),
  );

/** The text around a match, unless the title or the summary contains it. */
function snippetOf({ title, summary, contentMd }: Page, query: string): string | undefined {
  // The result already shows the title and the summary, so a match there needs no snippet.
  if (!query || title.includes(query) || summary.includes(query)) return undefined;
  // Removes the first heading line and turns line breaks into spaces, so that the snippet is one
  // line of text.
  const text = contentMd.replace(/^#.*$/m, '').replace(/\s+/g, ' ');
  const at = text.indexOf(query);
  // Takes up to 16 characters before the match and 40 after it. A match of 2 characters at 50
  // gives the range 34 to 92. Without Math.max, a match near the beginning would give a negative
  // index, which slice counts from the end.
  return `…${text.slice(Math.max(0, at - 16), at + query.length + 40).trim()}…`;
}

export const wikiArea = defineArea({
  handlers: {
    listWikiPages({ query, caller }) {
      const searchText = query.get('query')?.trim() ?? '';
      const pageType = query.get('pageType');
      const limit = Number(query.get('limit') ?? PAGE_SIZE);
      const isEndless = searchText === ENDLESS_QUERY;
      // An empty search text is part of every page and so finds them all. The line breaks between
      // the three parts prevent a match that runs from the title into the summary.
      const found = pagesFor(caller).filter(
        (page) =>
          (!pageType || page.pageType === pageType) &&
          (isEndless || `${page.title}\n${page.summary}\n${page.contentMd}`.includes(searchText)),
      );
      // The cursor is the ID of the last page already sent, and the list goes on after it. Without
      // a cursor, findIndex gives -1 and the start is 0; an unknown cursor also starts from the
      // beginning.
      const start = found.findIndex(({ id }) => id === query.get('cursor')) + 1;
      const items = found.slice(start, start + limit).map((page) => {
        const { id, slug, title, summary } = page;
        const snippet = isEndless ? undefined : snippetOf(page, searchText);
        return { id, slug, title, summary, pageType: page.pageType, snippet };
      });
      const isLast = start + limit >= found.length;
      // The endless search always points to the first page found, so each further request starts
      // at index 1 again.
      return { items, nextCursor: (isEndless ? found[0]?.id : isLast ? null : items.at(-1)?.id) ?? null };
    },

    getWikiPage({ param, caller, state, now }) {
      const slug = param('slug');
      const page = findPage(slug, caller);
      const { id, title, summary, pageType, updatedAt, references } = page;
      const pageRef = { surface: 'wiki', pageId: slug } as const;
      // Only this handler applies the revision. The search and its snippets use the text as it was
      // loaded.
      const contentMd = revisedText(state, pageRef, page.contentMd);
      const detail: WikiPageDetail = {
        page: { id, title, summary, pageType, updatedAt, contentMd },
        references,
        related: linkedPagesOf(page, caller).map((each) => ({
          id: each.id,
          slug: each.slug,
          title: each.title,
        })),
      };
      // A capture needs an account, so a signed-out caller gets only the page, its references and
      // its related pages.
      if (!caller) return detail;

      const projection = projectMarkdown(contentMd);
      const contentLocale = 'zh-Hans';
      return {
        ...detail,
        pageRef,
        contentLocale,
        sourceRevision: { kind: 'wiki_release', id: `wiki-${slug}`, generation: '1' },
        projection,
        capture: captureOf(
          { state, account: caller, now },
          { pageRef, contentLocale, title, text: projection.text },
        ),
      };
    },

    getWikiPageGraph({ param, caller }) {
      const page = findPage(param('slug'), caller);
      // The requested page comes first, then its neighbours. Each edge runs from the page that has
      // the link to its target, so two pages that link to each other get two edges. Links between
      // two neighbours are left out, because one end must be the requested page.
      const nodes = [page, ...linkedPagesOf(page, caller)];
      return {
        nodes: nodes.map(({ id, slug, title }) => ({ id, slug, title })),
        edges: nodes.flatMap((source) =>
          nodes
            .filter(
              (target) => source.linkedTitles.includes(target.title) && (source === page || target === page),
            )
            .map((target) => ({
              id: `${source.id}-${target.id}`,
              sourcePageId: source.id,
              targetPageId: target.id,
              referenceType: '提及',
            })),
        ),
      };
    },

    getPublicWikiSummary() {
      // Counts what a signed-out visitor can open, even if the caller is signed in.
      const open = pagesFor(null);
      const count = (pageType: string) => open.filter((page) => page.pageType === pageType).length;
      return {
        totalFreePages: open.length,
        byType: { concept: count('concept'), entity: count('entity'), synthesis: count('synthesis') },
      };
    },
  },
});
