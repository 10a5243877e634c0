// Measures whether the list of a conversation stays smooth during a long reply of the assistant.
import { signedIn } from './signedIn.mjs';

/** Two frames at 60 frames per second. */
const LATE_MS = 32;
const REPLIES = 3;
/** The local backend replies to this with ten thousand parts. */
const QUESTION = '请写得很长';

/** Counts how often the page delayed a frame. Only processor time counts, so that other programs have no influence. */
async function lateFrames(session, work) {
  const events = [];
  const collect = ({ value }) => events.push(...value);
  session.on('Tracing.dataCollected', collect);
  await session.send('Tracing.start', { categories: 'toplevel', transferMode: 'ReportEvents' });
  await work();
  const isComplete = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve));
  await session.send('Tracing.end');
  await isComplete;
  session.off('Tracing.dataCollected', collect);
  const page = events.find(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain');
  const tasks = events.filter(
    ({ name, tid, pid }) => name.endsWith('RunTask') && tid === page.tid && pid === page.pid,
  );
  const late = tasks.filter(
    ({ name, tdur = 0 }) => name === 'ThreadControllerImpl::RunTask' && tdur > LATE_MS * 1000,
  );
  return late.length;
}

async function watchReplies({ page, context }) {
  await page.goto('/chat/quiet-evenings');
  const session = await context.newCDPSession(page);
  const field = page.getByRole('textbox', { name: '消息输入框' });
  const button = page.getByRole('button', { name: '发送', exact: true });
  const counts = { idle: 0, reply: 0 };
  for (let reply = 0; reply < REPLIES; reply += 1) {
    await field.fill(QUESTION);
    counts.idle += await lateFrames(session, () => page.waitForTimeout(5000));
    counts.reply += await lateFrames(session, async () => {
      await button.click();
      await page.locator('[aria-label="发送"][aria-disabled="true"]').waitFor();
      await page.locator('[aria-label="发送"]:not([aria-disabled="true"])').waitFor();
    });
  }
  const each = (count) => (count / REPLIES).toFixed(1);
  return `${each(counts.reply)} (${each(counts.idle)} without a reply)`;
}

export const assistant = [
  {
    what: `frames that a reply of 10,000 parts delays by more than ${LATE_MS} ms`,
    against: 'the same list without a reply',
    budget: '10 more',
    measure: () => signedIn(watchReplies, ({ setFlags }) => setFlags({ ai_features: true })),
  },
];
