// Measures how much longer a change of a list takes after many of its pages were loaded.
import { median } from './median.mjs';
import { signedIn } from './signedIn.mjs';

const ROUNDS = 5;
const PAGES = 100;

const LISTS = {
  notices: {
    address: '/messages',
    operation: 'listInboxThreads',
    open: (page) => page.getByRole('tab', { name: '通知', exact: true }).tap(),
    prepare: () => {},
    change: (_page, text, { answerTicket }) =>
      answerTicket({ to: 'lin', title: '换了手机以后，摘录没有同步', text }),
  },
  notes: {
    address: '/contents/notes',
    operation: 'listNotes',
    open: () => {},
    async prepare(page, text) {
      const field = page.getByRole('textbox', { name: '手记正文' });
      // The form closes after each note.
      await page.getByText('手记已创建').waitFor({ state: 'hidden' });
      if (!(await field.isVisible())) await page.getByRole('button', { name: '新建手记' }).tap();
      await field.fill(text);
    },
    change: (page) => page.getByRole('button', { name: '保存手记' }).tap(),
  },
};

/** Scrolls the visible list to its end, or to its start. */
function scroll(toEnd) {
  const lists = [...document.querySelectorAll('div')].filter(
    ({ clientHeight, scrollHeight, offsetParent }) =>
      offsetParent && clientHeight > 300 && scrollHeight > clientHeight + 100,
  );
  for (const list of lists) list.scrollTop = toEnd ? list.scrollHeight : 0;
}

async function measureAll({ page, control }) {
  const results = {};
  for (const [name, { address, operation, open, prepare, change }] of Object.entries(LISTS)) {
    await page.goto(address);
    await open(page);
    const measure = async (label) => {
      const times = [];
      for (let round = 0; round < ROUNDS; round += 1) {
        const text = `${label} ${round}`;
        await prepare(page, text);
        const startedAt = performance.now();
        await change(page, text, control);
        await page.getByRole('button', { name: new RegExp(text) }).waitFor();
        times.push(performance.now() - startedAt);
      }
      return median(times);
    };
    const withOne = await measure('起初');
    await control.clearRequests();
    const countPages = async () =>
      (await control.requests()).filter(({ target }) => target === operation).length;
    while ((await countPages()) < PAGES) {
      await page.evaluate(scroll, true);
      await page.waitForTimeout(20);
    }
    await page.evaluate(scroll, false);
    results[name] = { withOne, withMany: await measure('后来') };
  }
  return results;
}

let measured;
const measureOf = (name) => async () => {
  measured ??= signedIn(measureAll, ({ addYearsOfContent }) => addYearsOfContent());
  const { withOne, withMany } = (await measured)[name];
  return `${(withMany / withOne).toFixed(2)} × (${withMany.toFixed(0)} ms, ${withOne.toFixed(0)} ms)`;
};

export const longLists = [
  { what: 'a new notification until it is shown', name: 'notices' },
  { what: 'a new note until it is shown', name: 'notes' },
].map(({ what, name }) => ({
  what: `${what}, with ${PAGES} pages loaded`,
  against: 'the same with one',
  budget: '1.5 ×',
  measure: measureOf(name),
}));
