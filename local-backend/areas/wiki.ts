import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { WikiPageDetail } from '@/core/contract/records/wiki';
import { defineArea } from '../area';
import { notFound } from '../operation';
import { projectMarkdown } from '../plainText';
import { captureOf, revisedText } from './captures';

type PageSeed = Omit<WikiPageDetail['page'], 'contentMd'> & Pick<WikiPageDetail, 'references' | 'related'>;

/** By the slug, which is also the name of its text in the folder wiki/. */
const PAGES: Record<string, PageSeed> = {
  'pao-cha': {
    id: 'w1',
    title: '泡茶的次序',
    summary: '先后不乱，手就不乱。水温、时间，和最容易被省掉的一步。',
    pageType: 'concept',
    updatedAt: '2026-03-02T09:00:00+09:00',
    references: [
      { id: 'r1', footnoteLabel: '1', targetTitle: '水为什么会早开' },
      { id: 'r2', footnoteLabel: '2', targetTitle: '看茶叶下沉' },
    ],
    related: [],
  },
};

export const wikiArea = defineArea({
  handlers: {
    getWikiPage({ param, caller, state, now }) {
      const slug = param('slug');
      if (!Object.hasOwn(PAGES, slug)) throw notFound('page');
      const { references, related, ...page } = PAGES[slug] as PageSeed;
      const pageRef = { surface: 'wiki', pageId: slug } as const;
      const file = readFileSync(join(__dirname, '..', 'wiki', `${slug}.md`), 'utf8');
      const contentMd = revisedText(state, pageRef, file);
      const answer: WikiPageDetail = { page: { ...page, contentMd }, references, related };
      if (!caller) return answer;

      const projection = projectMarkdown(contentMd);
      const contentLocale = 'zh-Hans';
      return {
        ...answer,
        pageRef,
        contentLocale,
        sourceRevision: { kind: 'wiki_release', id: `wiki-${slug}`, generation: '1' },
        projection,
        capture: captureOf(
          { state, account: caller, now },
          { pageRef, contentLocale, title: page.title, text: projection.text },
        ),
      };
    },
  },
});
