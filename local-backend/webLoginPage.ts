import { Hono } from 'hono';
import { html, raw } from 'hono/html';
import qrcode from 'qrcode-generator';
import { WEB_QR_LOGIN_PREFIX } from '@/core/navigation/qrCode';
import { beginWebLogin, findWebLogin, type WebLogin } from './areas/webLogins';
import type { Environment } from './environment';

function drawCode(text: string) {
  const code = qrcode(0, 'M');
  code.addData(text);
  code.make();
  return raw(code.createSvgTag(5, 20));
}

function describeState({ state, email, expiresAt }: WebLogin, now: number): string {
  if (state === 'approved') return `${email} is signed in here.`;
  if (state === 'denied') return `${email} has denied the sign-in.`;
  return expiresAt > now ? 'Waiting for a phone…' : 'This code has expired.';
}

const page = (login: WebLogin, now: number) => {
  const link = WEB_QR_LOGIN_PREFIX + login.transactionId;
  const isOpen = login.state === 'open' && login.expiresAt > now;
  return html`<!doctype html>
    <html lang="en">
      <head>
        <meta name="viewport" content="width=device-width" />
        ${isOpen ? html`<meta http-equiv="refresh" content="2" />` : ''}
        <title>Sign in with a phone</title>
        <style>
          body { max-width: 32rem; margin: 2rem auto; padding: 0 1rem; font: 16px/1.6 system-ui; text-align: center; color-scheme: light dark }
          code { overflow-wrap: anywhere }
        </style>
      </head>
      <body>
        <h1>Sign in with a phone</h1>
        ${isOpen ? drawCode(link) : ''}
        <p role="status">${describeState(login, now)}</p>
        ${isOpen ? html`<p><code>${link}</code></p>` : ''}
        ${isOpen ? html`<p><a href="${new URL(link).pathname}" target="_blank">Open it as a link</a></p>` : ''}
        <p><a href="/web-login">New code</a> · <a href="/web-login?stepUp">New code that asks for Apple</a></p>
      </body>
    </html>`;
};

/** The sign-in page of the website on a computer: it shows a QR code, and whether the user's phone has approved it. */
export function webLoginPage(): Hono<Environment> {
  const routes = new Hono<Environment>();
  routes.get('/web-login', (c) => {
    const { transactionId } = beginWebLogin(c.var.state, {
      stepUpRequired: c.req.query('stepUp') !== undefined,
    });
    return c.redirect(`/web-login/${transactionId}`);
  });
  routes.get('/web-login/:transactionId', (c) => {
    const login = findWebLogin(c.var.state, c.req.param('transactionId'));
    return login ? c.html(page(login, c.var.state.now())) : c.redirect('/web-login');
  });
  return routes;
}
