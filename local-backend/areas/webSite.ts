/*
 * Renders the short texts of one file as simple HTML pages and puts them among the static files
 * when the state is set up. There are no handlers, since the pages are plain files.
 */
import { html } from 'hono/html';
import { APP_WEB_ORIGIN, ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { defineArea } from '../area';
import { textContent } from '../bytes';
import { readShortTexts, type ShortText } from '../shortTexts';

/**
 * The html tag escapes the inserted texts, so markup in them shows as text. A blank line in the
 * body starts a new paragraph.
 */
const page = ({ title, summary, body }: ShortText) => html`<!doctype html>
  <html lang="zh-CN">
    <meta name="viewport" content="width=device-width" />
    <title>${title}</title>
    <body style="font: 17px/1.8 system-ui; max-width: 36em; margin: 3rem auto; padding: 0 1.25rem; color-scheme: light dark">
      <h1>${title}</h1>
      <p><strong>${summary}</strong></p>
      ${body.split('\n\n').map((paragraph) => html`<p>${paragraph}</p>`)}
    </body>
  </html>`;

/** The public web pages that the app opens in the browser. */
export const webSiteArea = defineArea({
  state({ staticFiles }) {
    for (const text of readShortTexts('webSite', 'pages.md')) {
      // The slug is the path of the page and must begin with a slash, because it is joined
      // directly to the origin.
      const origin = text.slug.startsWith('/how-to-use') ? ROOT_WEB_ORIGIN : APP_WEB_ORIGIN;
      staticFiles.put(origin + text.slug, textContent(String(page(text)), 'text/html; charset=utf-8'));
    }
  },
  handlers: {},
});
