/*
 * Serves books in two ways: as static files on the publisher's host, and through handlers that
 * return chapters from this server. `publishBooks` registers the texts, covers and reading lists
 * of `BOOKS` and then the catalogues that link to them. The handlers read the same folder
 * directly, `SERVER_BOOKS` for the reader and `BOOKS` for publisher documents. Both ways get their
 * texts through `readText`, so revisions kept in the state show up in either. Page IDs made by
 * `pageOf` tie a chapter to its captures and its address in the app.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { EBOOK_PUBLISHER_HOST } from '@/core/contract/origins';
import { defineArea, defineState } from '../area';
import { fileContent, jsonContent, textContent } from '../bytes';
import { projectMarkdown } from '../plainText';
import { notFound } from '../problems';
import type { State } from '../state';
import { mediaFile } from '../staticFiles';
import { captureOf, revisedText } from './captures';

/**
 * Texts lie in `<slug>/<locale>/`, as `1.md`, `2.md` and so on, with an optional `preface.md` and
 * `cover.jpg`.
 */
const FOLDER = join(__dirname, '..', 'books');
const HOST = `https://${EBOOK_PUBLISHER_HOST}`;
/**
 * The one locale of the server's own books and of the generated long book.
 */
const LOCALE = 'zh-Hans';

/**
 * Spread whole into the public catalogue, so a field added here is published as well.
 */
interface Edition {
  title: string;
  subtitle: string;
  brief: string;
}

interface Book {
  /**
   * Also the name of the book's folder and the start of its page IDs.
   */
  slug: string;
  /** By locale, which is also the name of the folder with the texts. The first edition has the book's own language. */
  editions: Record<string, Edition>;
  /** Images in the chapters: their file names, each with a file of media/. */
  images?: Record<string, string>;
  /**
   * Makes `getEbookPublisherDocument` mark the document as not saveable. The text itself is still
   * returned, and the catalogue does not mention the restriction.
   */
  forbidsExcerpts?: boolean;
  /** Announced by the publisher, but not available yet. */
  isAnnounced?: boolean;
}

/** The publisher's books, in the order of its catalogue. */
const BOOKS: Book[] = [
  {
    slug: 'five-quiet-minutes',
    editions: {
      'zh-Hans': {
        title: '清晨五分钟',
        subtitle: '从睁开眼睛到走出家门',
        brief: '第一口气，一壶水，一扇窗，一个停顿：四个不用早起的清晨练习。',
      },
      en: {
        title: 'Five Quiet Minutes',
        subtitle: 'From opening your eyes to opening the door',
        brief: 'A breath, a kettle, a window, a pause: four small things to try in the morning.',
      },
    },
  },
  {
    slug: 'tea-in-the-rain',
    editions: {
      'zh-Hans': {
        title: '雨季茶事',
        subtitle: '写在茶罐标签背面的三篇',
        brief: '有一种天气，是专门为了让人坐下来而下的。',
      },
    },
    images: { 'hills.jpg': 'dawn.jpg' },
  },
  {
    slug: 'walking-slowly',
    editions: {
      'zh-Hans': {
        title: '慢慢走',
        subtitle: '一个街区里的一年',
        brief: '磨平两双鞋底，认识六只猫、三家早点铺和一位修伞的师傅。',
      },
    },
  },
  {
    slug: 'letters-to-the-night',
    editions: {
      'zh-Hans': {
        title: '给夜晚的信',
        subtitle: '睡不着的人写的五封信',
        brief: '信写完了不寄，压在台灯下面，第二天晚上再拿出来看。',
      },
    },
    forbidsExcerpts: true,
  },
  {
    // Has a preface, but no chapters and no cover.
    slug: 'southern-window',
    editions: {
      'zh-Hans': { title: '南窗', subtitle: '还在写', brief: '窗子朝南，窗下有一张桌子，桌上有一叠纸。' },
    },
  },
  {
    slug: 'next-spring',
    editions: { 'zh-Hans': { title: '明年春天', subtitle: '种子已经放下去了', brief: '请到立春以后再来。' } },
    isAnnounced: true,
  },
];

/** Books that are not in the publisher's catalogue. This server has their texts. */
const SERVER_BOOKS = [{ slug: 'notes-by-the-well', title: '井边记', titleEn: 'Notes by the Well' }];

/**
 * Chapter 2 of `tea-in-the-rain` becomes `tea-in-the-rain-2`, and a preface ends in `-preface`.
 * `addressOfChapter` takes this form apart again, so the two have to change together.
 */
const pageOf = (slug: string, key: string) => ({ surface: 'ebook', pageId: `${slug}-${key}` }) as const;
/**
 * Reads the file on each call and lets `revisedText` apply what the state holds for the page.
 * `key` becomes part of the path and a missing file throws, so the handlers that take a chapter
 * from the request compare it with the existing chapters first.
 */
const readText = (state: State, slug: string, locale: string, key: string) =>
  revisedText(state, pageOf(slug, key), readFileSync(join(FOLDER, slug, locale, `${key}.md`), 'utf8'));
/**
 * Takes the first level-one heading on any line, or an empty string if there is none.
 */
const headingOf = (markdown: string) => /^# (.+)$/m.exec(markdown)?.[1] ?? '';

/**
 * The file names are the list of chapters. The folder has to exist even for an edition without
 * texts, because `readdirSync` throws otherwise.
 */
function chapterNumbers(slug: string, locale: string): number[] {
  const names = readdirSync(join(FOLDER, slug, locale)).map((name) => Number.parseInt(name, 10));
  // `preface.md` and `cover.jpg` parse to NaN and drop out. The numeric sort puts 2 before 10,
  // which an order by name would not.
  return names.filter(Number.isInteger).sort((a, b) => a - b);
}

/** Puts an edition on the publisher's host, and returns its entry for the catalogue. */
function publishEdition(state: State, slug: string, locale: string, edition: Edition) {
  const { staticFiles } = state;
  const base = `${HOST}/books/${slug}/${locale}`;
  // Registers a text and returns its address, so a link is made together with the file behind it.
  const putText = (key: string) => {
    const url = `${base}/${key}.md`;
    // Passes a function, so the text is read when the file's content is asked for and includes
    // revisions made up to then.
    staticFiles.put(url, () =>
      textContent(readText(state, slug, locale, key), 'text/markdown; charset=utf-8'),
    );
    return url;
  };
  // The headings, in contrast, are read now and fixed in `reading.json`. A later revision of a
  // heading changes the chapter's text but not this list.
  const chapters = chapterNumbers(slug, locale).map((n) => ({
    n,
    heading: headingOf(readText(state, slug, locale, String(n))),
    url: putText(String(n)),
  }));
  const has = (file: string) => existsSync(join(FOLDER, slug, locale, file));
  staticFiles.put(`${base}/cover.jpg`, () => fileContent(join(FOLDER, slug, locale, 'cover.jpg')));
  staticFiles.put(
    `${base}/reading.json`,
    jsonContent({ slug, title: edition.title, variant: locale, chapters }),
  );
  // Null tells the client that a part does not exist. `southern-window` gets a `preface_url`,
  // while `cover_url` and `reading_url` are null. The preface is registered only in the branch
  // that links to it.
  return {
    ...edition,
    cover_url: has('cover.jpg') ? `${base}/cover.jpg` : null,
    preface_url: has('preface.md') ? putText('preface') : null,
    reading_url: chapters.length > 0 ? `${base}/reading.json` : null,
  };
}

/** A book with 500 chapters of 10,000 characters each. */
function publishLongBook({ staticFiles }: State) {
  const [slug, title] = ['ten-thousand-pages', '一万页的日记'];
  const base = `${HOST}/books/${slug}/${LOCALE}`;
  const chapters = Array.from({ length: 500 }, (_, index) => {
    const heading = `第 ${index + 1} 天`;
    const url = `${base}/${index + 1}.md`;
    // The sentence with its two line breaks has 27 characters, and 385 × 27 = 10,395. The text is
    // built inside the function, so the roughly five million characters of all chapters are not
    // created while publishing.
    const text = () =>
      `# ${heading}\n\n${'今天也写了一点，水开了，茶还没有凉，窗外有人走过。\n\n'.repeat(385)}`;
    staticFiles.put(url, () => textContent(text(), 'text/markdown; charset=utf-8'));
    return { n: index + 1, heading, url };
  });
  staticFiles.put(`${base}/reading.json`, jsonContent({ slug, title, variant: LOCALE, chapters }));
  const edition = { title, subtitle: '五百万字', brief: '每天写一点，写了很多年。', cover_url: null };
  const variants = { [LOCALE]: { ...edition, preface_url: null, reading_url: `${base}/reading.json` } };
  const book = { slug, language: LOCALE, variants };
  staticFiles.put(`${HOST}/catalog/${slug}.json`, jsonContent(book));
  // The status is added for the catalogue entry alone, after the book's own file has been written
  // without it.
  return { ...book, channel_status: 'live' };
}

/**
 * With `copies`, the catalogue has that many more books, which share the texts of the first one, and a very long book.
 */
export function publishBooks(state: State, copies = 0): void {
  const { staticFiles } = state;
  // Each book is registered completely before its entry joins the list, so the catalogues written
  // at the end link to files that are already in place.
  const books = BOOKS.map(({ slug, editions, images = {}, isAnnounced }) => {
    for (const [name, file] of Object.entries(images)) {
      staticFiles.put(`${HOST}/books/${slug}/${name}`, mediaFile(file));
    }
    const variants = Object.fromEntries(
      Object.entries(editions).map(([locale, edition]) => [
        locale,
        publishEdition(state, slug, locale, edition),
      ]),
    );
    // The first key of `editions` names the book's language, so the order of the editions matters:
    // `five-quiet-minutes` gets `zh-Hans`, not `en`.
    const [language] = Object.keys(editions);
    const book = { slug, language, variants };
    staticFiles.put(`${HOST}/catalog/${slug}.json`, jsonContent(book));
    return { ...book, channel_status: isAnnounced ? 'scheduled' : 'live' };
  });
  const [first] = books;
  // The copies get their own slug and titles but keep the URLs of the first book, so no texts are
  // registered for them. With `copies` = 3 the catalogue has 6 + 3 + 1 = 10 books.
  for (let copy = 1; first && copy <= copies; copy += 1) {
    const slug = `${first.slug}-${copy}`;
    const variants = Object.fromEntries(
      Object.entries(first.variants).map(([locale, edition]) => [
        locale,
        { ...edition, title: `${edition.title} ${copy}` },
      ]),
    );
    staticFiles.put(`${HOST}/catalog/${slug}.json`, jsonContent({ ...first, slug, variants }));
    books.push({ ...first, slug, variants });
  }
  if (copies > 0) books.push(publishLongBook(state));
  // Written after the loop and the long book, because the content is made from the list as it
  // stands at this point.
  staticFiles.put(`${HOST}/catalog/catalog.json`, jsonContent({ books }));
  staticFiles.put(
    `${HOST}/catalog/quillspire.json`,
    jsonContent({
      schema: 'ebook-sell.channel-feed/1',
      channel: 'quillspire',
      books,
    }),
  );
}

/** The app's page for a chapter. For a preface, it is the page of the book. */
export function addressOfChapter(pageId: string, chapterKey = 'preface'): string {
  // Cuts the suffix off by its length without comparing it, so `chapterKey` has to be the one the
  // page ID was made with: `tea-in-the-rain-2` with `2` leaves `tea-in-the-rain`.
  const slug = pageId.slice(0, -`-${chapterKey}`.length);
  // Server books have a path for each chapter, such as `/contents/ebooks/notes-by-the-well/1`. The
  // publisher's books use a query on the book's page, such as
  // `/contents/ebooks/tea-in-the-rain?chapter=2`.
  if (SERVER_BOOKS.some((book) => book.slug === slug)) return `/contents/ebooks/${slug}/${chapterKey}`;
  return `/contents/ebooks/${slug}${chapterKey === 'preface' ? '' : `?chapter=${chapterKey}`}`;
}

/**
 * Looks in `SERVER_BOOKS` alone, so the slug of a publisher's book gives "not found" here.
 */
function findServerBook(slug: string) {
  const book = SERVER_BOOKS.find((each) => each.slug === slug);
  if (!book) throw notFound('book');
  return { ...book, numbers: chapterNumbers(slug, LOCALE) };
}

export const bookArea = defineArea({
  state: defineState((state) => publishBooks(state)),
  handlers: {
    listPublicEbooks: () => ({
      items: SERVER_BOOKS.map((book) => ({
        ...book,
        coverUrl: null,
        chapterCount: chapterNumbers(book.slug, LOCALE).length,
        personaSlug: null,
      })),
    }),

    getPublicEbookToc({ param, state }) {
      const { slug, title, numbers } = findServerBook(param('slug'));
      // Headings are read for each request, so revised ones appear in this table of contents.
      const chapters = numbers.map((n) => ({ n, heading: headingOf(readText(state, slug, LOCALE, `${n}`)) }));
      return { title, chapterCount: chapters.length, chapters };
    },

    getEbookReadingChapter({ param, query, caller, state, now }) {
      const { slug, numbers } = findServerBook(param('slug'));
      const n = Number(param('n'));
      // Also catches input that is not a number: `Number` makes it NaN, which is not in the list.
      if (!numbers.includes(n)) throw notFound('chapter');
      const markdown = readText(state, slug, LOCALE, `${n}`);
      // Drops the first heading and the blank lines after it before projecting. The content and
      // the captured text come from this same projection, so they agree with each other.
      const projection = projectMarkdown(markdown.replace(/^# .+\n+/m, ''));
      // Echoed in the response and the capture, but it does not select a text: the locale is fixed
      // here.
      const variantKey = query.get('variant') ?? 'default';
      const chapter = { n, content: projection.text, variantKey };
      // Without a signed-in caller there is no account to make a capture for, so the response ends
      // with the plain chapter.
      if (!caller) return chapter;
      const pageRef = pageOf(slug, `${n}`);
      return {
        ...chapter,
        pageRef,
        contentLocale: LOCALE,
        sourceRevision: { kind: 'ebook_release', id: `${slug}-1`, generation: '1' },
        projection,
        capture: captureOf(
          { state, account: caller, now },
          {
            pageRef,
            contentLocale: LOCALE,
            variantKey,
            chapterKey: `${n}`,
            title: headingOf(markdown),
            text: projection.text,
          },
        ),
      };
    },

    getEbookPublisherDocument({ param, query, account, state, now }) {
      const key = param('documentKey');
      const variantKey = query.get('variantKey') ?? 'default';
      // Here the variant does select the text: `default` stands for `zh-Hans`, and other values
      // are taken as a locale.
      const locale = variantKey === 'default' ? 'zh-Hans' : variantKey;
      const book = BOOKS.find(({ slug }) => slug === param('editionSlug'));
      // `Object.hasOwn` accepts only listed locales. A plain lookup would also find inherited
      // names such as `constructor`.
      if (!book || !Object.hasOwn(book.editions, locale)) throw notFound('edition');
      // Compares strings, so the key has to be written exactly like the chapter number: `1` is
      // found, `01` is not.
      if (key !== 'preface' && !chapterNumbers(book.slug, locale).map(String).includes(key)) {
        throw notFound('document');
      }
      const markdown = readText(state, book.slug, locale, key);
      // The heading stays in the text here, unlike in `getEbookReadingChapter`, so positions in
      // the two projections differ.
      const projection = projectMarkdown(markdown);
      const pageRef = pageOf(book.slug, key);
      // The capture names a preface by `sectionKey` and a chapter by `chapterKey`, one of the two,
      // in step with the `document` field below.
      const part = key === 'preface' ? { sectionKey: key } : { chapterKey: key };
      const title = headingOf(markdown);
      return {
        schema: 'quillspire.ebook-publisher-document/1',
        editionSlug: book.slug,
        variantKey,
        title,
        contentLocale: locale,
        sourceRevision: { kind: 'publisher_release', id: `${book.slug}-1`, generation: '1' },
        pageRef,
        document:
          key === 'preface'
            ? { kind: 'preface', key, authoredChapterNumber: null, chapterKey: null, sectionKey: 'preface' }
            : { kind: 'chapter', key, authoredChapterNumber: Number(key), chapterKey: key, sectionKey: null },
        projection,
        capture: book.forbidsExcerpts
          ? { state: 'not_saveable', descriptor: null, reason: 'policy_restricted' }
          : captureOf(
              { state, account, now },
              { pageRef, contentLocale: locale, variantKey, ...part, title, text: projection.text },
            ),
      };
    },
  },
});
