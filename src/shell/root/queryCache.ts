import { persistQueryClientRestore, persistQueryClientSave } from '@tanstack/react-query-persist-client';
import { createPersistOptions, shouldPersistQuery } from '@/core/cache/persistence';
import type { Services } from '@/core/services';
import { waitAtMost } from '@/core/waitAtMost';

type Cache = Pick<Services, 'config' | 'queryClient'>;

/** A device takes a moment to read. The first screen can do without what it has kept. */
const PATIENCE_MS = 3_000;

const keepsNothing = ({ config }: Cache) => config.profile === 'fixture';

/** A snapshot of another build or contract is not read back. */
const snapshotOptions = ({ config, queryClient }: Cache) =>
  createPersistOptions(queryClient, `${config.contractsVersion}:${config.buildId}`);

/** Brings back what the last run has seen. A snapshot that cannot be read is as good as none. */
export async function restoreQueryCache(cache: Cache): Promise<void> {
  if (keepsNothing(cache)) return;
  await waitAtMost(PATIENCE_MS, persistQueryClientRestore(snapshotOptions(cache))).catch(() => {});
}

/** Writes down what a restart shall bring back, whenever there is something new of it. Returns how to stop. */
export function keepQueryCache(cache: Cache): () => void {
  if (keepsNothing(cache)) return () => {};
  const options = snapshotOptions(cache);
  // One step for news that come together. How often they are written is up to the options.
  let timer: ReturnType<typeof setTimeout> | undefined;
  const save = () => {
    timer ??= setTimeout(() => {
      timer = undefined;
      persistQueryClientSave(options).catch(() => {});
    });
  };

  // What has come before counts too.
  save();
  const unsubscribe = cache.queryClient.getQueryCache().subscribe((event) => {
    const isNews = event.type === 'removed' || (event.type === 'updated' && event.action.type === 'success');
    if (isNews && shouldPersistQuery(event.query)) save();
  });
  return () => {
    clearTimeout(timer);
    unsubscribe();
  };
}
