import { html } from 'hono/html';
import { LOCAL_PREFIXES } from './hosts';
import type { Mail } from './outbox';

/** Links to the product's websites open the running app. */
export function outboxPage(mails: readonly Mail[]) {
  return html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <title>Outbox</title>
        <style>
          body { max-width: 40rem; margin: 2rem auto; padding: 0 1rem; font: 16px/1.6 system-ui; color-scheme: light dark }
          article { border-top: 1px solid #8884; padding: 1rem 0 } pre { white-space: pre-wrap; font: inherit }
          small { opacity: .7 }
        </style>
      </head>
      <body>
        <h1>Outbox</h1>
        ${mails.length === 0 ? html`<p>No mail has been sent yet.</p>` : ''}
        ${mails.map(
          ({ to, subject, text, sentAt }) => html`<article>
            <small>${sentAt} · ${to}</small>
            <h2>${subject}</h2>
            <pre>${withLinks(text)}</pre>
          </article>`,
        )}
      </body>
    </html>`;
}

function withLinks(text: string) {
  return text.split(/(https:\/\/\S+)/).map((part, index) => {
    if (index % 2 === 0) return part;
    const url = new URL(part);
    const prefix = LOCAL_PREFIXES[url.host];
    const address = prefix === undefined ? part : prefix + url.pathname + url.search + url.hash;
    return html`<a href="${address}">${part}</a>`;
  });
}
