/*
 * Serves a fixed set of texts, loaded once with the module, as a paged list, as a page of Markdown
 * and as a reader document. The two handlers for a single text share one lookup, which builds the
 * Markdown and passes it through revisedText with the state of the request, so both show the same
 * revision. The reader document also projects that Markdown to plain text and hands the projected
 * text to captureOf, so capture and projection agree.
 */
import { defineArea } from '../area';
import { projectMarkdown } from '../plainText';
import { notFound } from '../problems';
import { readShortTexts } from '../shortTexts';
import type { State } from '../state';
import { captureOf, revisedText } from './captures';

/** Each text has only one language, which is also the name of its file. */
const SCRIPTURES = ['zh-Hans', 'zh-Hant'].flatMap((language) =>
  readShortTexts('scriptures', `${language}.md`).map((text) => ({ ...text, language })),
);

const pageOf = (slug: string) => ({ surface: 'scripture', pageId: slug }) as const;

function findScripture(state: State, slug: string) {
  // The first match wins. If a slug were in both files, only the zh-Hans text could be reached.
  const scripture = SCRIPTURES.find((each) => each.slug === slug);
  if (!scripture) throw notFound('scripture');
  const contentMd = revisedText(state, pageOf(slug), `# ${scripture.title}\n\n${scripture.body}\n`);
  return { ...scripture, contentMd };
}

export const scriptureArea = defineArea({
  handlers: {
    listScripturePages({ query }) {
      const pageSize = Number(query.get('pageSize') ?? 20);
      // Pages count from 1, so page 3 with a pageSize of 20 starts at index 40. A page after the
      // end gives an empty list.
      const start = (Number(query.get('page') ?? 1) - 1) * pageSize;
      return {
        items: SCRIPTURES.slice(start, start + pageSize).map(
          ({ slug, title, summary, translator, language }) => ({
            slug,
            title,
            summary,
            translator,
            language,
          }),
        ),
      };
    },

    getScripturePage({ param, state }) {
      const { slug, title, summary, translator, language, contentMd } = findScripture(state, param('slug'));
      return { title, summary, translator, language, contentMd, sourceRevisionId: `scripture-${slug}` };
    },

    getScriptureReaderDocument({ param, query, account, state, now }) {
      const { slug, title, language, contentMd } = findScripture(state, param('slug'));
      // The locale has to be given and to match. A request without contentLocale is answered like
      // one for the wrong language.
      if (query.get('contentLocale') !== language) throw notFound('edition');
      const pageRef = pageOf(slug);
      const projection = projectMarkdown(contentMd);
      return {
        pageRef,
        contentLocale: language,
        sourceRevision: { kind: 'scripture_release', id: `scripture-${slug}`, generation: '1' },
        projection,
        capture: captureOf(
          { state, account, now },
          { pageRef, contentLocale: language, title, text: projection.text },
        ),
      };
    },
  },
});
