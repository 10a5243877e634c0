import { openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { prepareReaderDocument } from '../engine/preparation/prepareReaderDocument';
import { usePreparedDocument } from './usePreparedDocument';

const LONG = '# 灯\n\n河边的**灯**\n亮了\n\n|甲|乙|\n|-|-|\n|丙|丁|\n\n```\n码\n```\n'.repeat(500);

test.each([
  ['in markup', true],
  ['without markup', false],
])(
  'a long text %s is prepared in parts when it opens, and a new version at once',
  async (_, canonicalMarkdown) => {
    openApp();
    const source = { canonicalSource: LONG, canonicalMarkdown };
    const text = await renderHook(usePreparedDocument, source);
    expect(text.results[0]).toBeNull();
    expect(await text.until((document) => document)).toEqual(prepareReaderDocument(source));

    const revised = { ...source, canonicalSource: `改。\n\n${LONG}` };
    await text.update(revised);
    expect(text.result).toEqual(prepareReaderDocument(revised));
    expect(text.results.lastIndexOf(null)).toBe(0);
  },
);
