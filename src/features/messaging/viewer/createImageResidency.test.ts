import type { MessagingAttachment } from '@/core/contract/records/messaging';
import type { AttachmentFile } from '../attachments/createAttachmentFiles';
import { createImageResidency } from './createImageResidency';

/** A fake network, in which images arrive when the test says so. */
function startImages() {
  const pending = new Map<string, { arrive(): void; fail(): void; signal: AbortSignal }>();
  const files = new Set<string>();
  const residency = createImageResidency(
    ({ id }, signal) =>
      new Promise((resolve, reject) => {
        const arrive = () => {
          files.add(id);
          resolve({
            size: { width: 3, height: 2 },
            dispose: async () => void files.delete(id),
          } as AttachmentFile);
        };
        pending.set(id, { arrive, fail: () => reject(new Error('offline')), signal });
      }),
  );
  const settle = async (id: string, how: 'arrive' | 'fail') => {
    pending.get(id)?.[how]();
    pending.delete(id);
    await new Promise(setImmediate);
  };
  return {
    ...residency,
    files,
    keepImages: (...ids: string[]) => residency.keep(ids.map((id) => ({ id }) as MessagingAttachment)),
    arrive: (id: string) => settle(id, 'arrive'),
    fail: (id: string) => settle(id, 'fail'),
    loading: () => [...pending].filter(([, { signal }]) => !signal.aborted).map(([id]) => id),
    states: () => Object.fromEntries([...residency.pages.getState()].map(([id, { status }]) => [id, status])),
  };
}

test('the images next to the current one load after it, and are released when they are no longer next to it', async () => {
  const phone = startImages();
  phone.keepImages('5', '4', '6');
  expect(phone.loading()).toEqual(['5']);
  await phone.arrive('5');
  expect(phone.loading()).toEqual(['4', '6']);
  await phone.arrive('4');
  await phone.arrive('6');

  phone.keepImages('6', '5', '7');
  expect(phone.loading()).toEqual(['7']);
  expect([...phone.files]).toEqual(['5', '6']);

  phone.keepImages();
  expect(phone.loading()).toEqual([]);
  await phone.arrive('7');
  expect(phone.files.size).toBe(0);
  expect(phone.states()).toEqual({});
});

test('going to another image cancels what is still loading, and coming back loads it again', async () => {
  const phone = startImages();
  phone.keepImages('5');
  phone.keepImages('8');
  expect(phone.loading()).toEqual(['8']);
  phone.keepImages('5');
  await phone.arrive('5');
  expect(phone.states()).toEqual({ 5: 'ready' });
});

test('a failed image does not block the others, and stays failed until a retry', async () => {
  const phone = startImages();
  phone.keepImages('5', '6');
  await phone.fail('5');
  expect(phone.states()).toEqual({ 5: 'failed', 6: 'loading' });
  phone.keepImages('7');
  phone.keepImages('5', '6');
  expect(phone.states()).toMatchObject({ 5: 'failed' });
  phone.retry('5');
  expect(phone.states()).toMatchObject({ 5: 'loading' });
});
