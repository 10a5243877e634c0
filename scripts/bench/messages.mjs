// Measures how much slower a long conversation is than a short one, and how soon a sent message is shown.
import { median } from './median.mjs';
import { signedIn } from './signedIn.mjs';

const ROUNDS = 15;
const SENT = 8;

/** Is opened between the measurements. */
const OTHER = { address: '/messages/suqing', newest: '给我写点什么吧，我都会回。' };

const lines = (count) => Array.from({ length: count }, (_, index) => `第 ${index} 句`);

/** The milliseconds until the running app shows the newest message of the conversation. */
function openConversation({ address, newest }) {
  const startedAt = performance.now();
  history.pushState(null, '', address);
  dispatchEvent(new PopStateEvent('popstate'));
  return new Promise((resolve) => {
    const check = () => {
      const isThere = document.querySelector(`[aria-label$="：${newest}"]`)?.getClientRects().length > 0;
      // The next frame begins after this one was drawn.
      if (isThere) requestAnimationFrame(() => resolve(performance.now() - startedAt));
      else requestAnimationFrame(check);
    };
    check();
  });
}

/** Number of frames from the server's response to the one that shows the message. */
function framesUntilSeen(text) {
  const send = window.fetch;
  let frames;
  window.fetch = async (...request) => {
    const response = await send(...request);
    if (response.url.endsWith('/messages') && request[1]?.method === 'POST') frames = 0;
    return response;
  };
  return new Promise((resolve) => {
    const check = () => {
      if (frames !== undefined) frames += 1;
      if (!document.querySelector(`[aria-label$="：${text}"]`)) return requestAnimationFrame(check);
      window.fetch = send;
      resolve(frames);
    };
    check();
  });
}

async function writeConversations({ writeMessages }) {
  const conversations = {
    long: { texts: lines(5000), from: 'shen' },
    short: { texts: lines(50), from: 'wei' },
  };
  for (const each of Object.values(conversations)) {
    each.address = `/messages/${await writeMessages({ from: each.from, to: 'lin', texts: each.texts })}`;
    each.newest = each.texts.at(-1);
  }
  return conversations;
}

async function measureAll({ page, context, prepared: conversations }) {
  await page.goto(OTHER.address);
  await page.getByRole('textbox', { name: '私信输入框' }).waitFor();

  const openings = { long: [], short: [] };
  for (let round = -3; round < ROUNDS; round += 1) {
    for (const name of round % 2 ? ['long', 'short'] : ['short', 'long']) {
      await page.evaluate(openConversation, OTHER);
      const ms = await page.evaluate(openConversation, conversations[name]);
      // The first rounds are a warm-up.
      if (round >= 0) openings[name].push(ms);
    }
  }

  await page.goto(conversations.long.address);
  const sendings = [];
  for (let count = 0; count < SENT; count += 1) {
    const text = `回 ${count}`;
    await page.getByRole('textbox', { name: '私信输入框' }).fill(text);
    const seen = page.evaluate(framesUntilSeen, text);
    await page.getByTestId('conversation-composer').getByRole('button').last().click();
    sendings.push(await seen);
  }

  const session = await context.newCDPSession(page);
  async function measureMemory() {
    await session.send('HeapProfiler.collectGarbage');
    const { usedSize } = await session.send('Runtime.getHeapUsage');
    const rows = await page.getByTestId('dm-message-list').getByRole('button').count();
    return { memory: usedSize, rows };
  }
  /** Scrolls up until the message is in the list. */
  const readUpTo = (text) =>
    page.evaluate(async (wanted) => {
      const list = document.querySelector('[data-testid="dm-message-list"]');
      while (!document.querySelector(`[aria-label$="：${wanted}"]`)) {
        list.scrollTop += 300;
        await new Promise(requestAnimationFrame);
      }
    }, text);
  await readUpTo('第 4900 句');
  const after100 = await measureMemory();
  await readUpTo('第 4000 句');
  const after1000 = await measureMemory();
  return { openings, sendings, after100, after1000 };
}

let measured;
const from = (format) => async () => {
  measured ??= signedIn(measureAll, writeConversations);
  return format(await measured);
};

export const messages = [
  {
    what: 'opening a conversation of 5,000 messages',
    against: 'one of 50',
    budget: '1.2 ×',
    measure: from(({ openings }) => {
      const [long, short] = [median(openings.long), median(openings.short)];
      return `${(long / short).toFixed(2)} × (${long.toFixed(0)} ms, ${short.toFixed(0)} ms)`;
    }),
  },
  {
    what: 'reading back through 1,000 messages',
    against: 'the state after 100',
    budget: '1.2 × the memory and the rows',
    measure: from(({ after100, after1000 }) => {
      const times = (what) => (after1000[what] / after100[what]).toFixed(2);
      return `${times('memory')} × the memory, ${times('rows')} × the rows`;
    }),
  },
  {
    what: 'a sent message until it is shown',
    against: 'the server’s response',
    budget: '2 frames',
    measure: from(({ sendings }) => `${median(sendings)} frames`),
  },
];
