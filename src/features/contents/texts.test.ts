import { callServer } from '@/core/callServer';
import {
  adaptEbookReadingChapterOwnerReader,
  adaptScriptureReaderDocument,
  adaptWikiPageOwnerReader,
} from '@/features/reader/engine/ownerDocument/ownerReaders';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { useScripturePages } from './scriptures/scriptureQueries';

test('signed-in users can save excerpts of every wiki page, scripture and chapter', async () => {
  await startPhone({ user: 'lin' });
  const pages = await callServer('listWikiPages', { params: { limit: 100 } });
  const wiki = pages.items.map(async ({ slug }) => {
    const page = await callServer('getWikiPage', { params: { slug } });
    return adaptWikiPageOwnerReader(page, slug, page.page.contentMd);
  });

  const { items } = await callServer('listScripturePages', { params: { page: 1, pageSize: 100 } });
  const scriptures = items.map(async (item) => {
    const { slug = '', language = '' } = item ?? {};
    const params = { slug, contentLocale: language };
    const document = await callServer('getScriptureReaderDocument', { params });
    const { contentMd } = await callServer('getScripturePage', { params: { slug } });
    return adaptScriptureReaderDocument(document, slug, language, contentMd);
  });

  const slug = 'notes-by-the-well';
  const { chapters } = await callServer('getPublicEbookToc', { params: { slug } });
  const book = chapters.map(async ({ n }) => {
    const chapter = await callServer('getEbookReadingChapter', { params: { slug, n } });
    return adaptEbookReadingChapterOwnerReader(chapter, chapter.content);
  });

  expect([wiki.length, scriptures.length, book.length]).toEqual([48, 25, 3]);
  const results = await Promise.all([...wiki, ...scriptures, ...book]);
  expect(results.filter(({ kind }) => kind === 'copy-only')).toEqual([]);
});

test('an invalid scripture does not hide those on the next page', async () => {
  const { server } = await startPhone();
  const { items } = await callServer('listScripturePages', { params: { page: 1, pageSize: 20 } });
  await server.fault({ on: 'listScripturePages', response: { items: [{ slug: 7 }, ...items.slice(1)] } });
  const list = await renderHook(useScripturePages, undefined);
  expect((await list.until(({ data }) => data)).data?.pages[0]?.items).toHaveLength(19);
  expect(list.result.hasNextPage).toBe(true);
});
