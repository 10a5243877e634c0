import { persistQueryClientRestore, persistQueryClientSave } from '@tanstack/react-query-persist-client';
import { createPersistOptions, shouldPersistQuery } from '@/core/cache/persistence';
import type { Services } from '@/core/services';
import { waitUntilSettled } from '@/core/waitAtMost';

type Cache = Pick<Services, 'config' | 'queryClient'>;

/** The device's storage may be slow. After this time, the first screen is shown without cached data. */
const READ_LIMIT_MS = 3_000;

const isDisabled = ({ config }: Cache) => config.profile === 'fixture';

/** The cached data of another build or contract version is not restored. */
const snapshotOptions = ({ config, queryClient }: Cache) =>
  createPersistOptions(queryClient, `${config.contractsVersion}:${config.buildId}`);

/** Restores the server data that was cached in the last run. Ignores data that cannot be read. */
export async function restoreQueryCache(cache: Cache): Promise<void> {
  if (isDisabled(cache)) return;
  await waitUntilSettled(READ_LIMIT_MS, persistQueryClientRestore(snapshotOptions(cache)));
}

/** Saves the query cache whenever it has new data for the next start. Returns a function that stops this. */
export function persistQueryCache(cache: Cache): () => void {
  if (isDisabled(cache)) return () => {};
  const options = snapshotOptions(cache);
  // Updates that arrive together are saved once. The options limit how often the data is written.
  let timer: ReturnType<typeof setTimeout> | undefined;
  const save = () => {
    timer ??= setTimeout(() => {
      timer = undefined;
      persistQueryClientSave(options).catch(() => {});
    });
  };

  // Saves what has been loaded so far.
  save();
  const unsubscribe = cache.queryClient.getQueryCache().subscribe((event) => {
    const isRelevant =
      event.type === 'removed' || (event.type === 'updated' && event.action.type === 'success');
    if (isRelevant && shouldPersistQuery(event.query)) save();
  });
  return () => {
    clearTimeout(timer);
    unsubscribe();
  };
}
