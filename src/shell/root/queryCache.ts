import { persistQueryClientRestore, persistQueryClientSubscribe } from '@tanstack/react-query-persist-client';
import { createPersistOptions } from '@/core/cache/persistence';
import type { Services } from '@/core/services';

type Cache = Pick<Services, 'config' | 'queryClient'>;

const keepsNothing = ({ config }: Cache) => config.profile === 'fixture';

/** A snapshot of another build or contract is not read back. */
const snapshotOptions = ({ config, queryClient }: Cache) =>
  createPersistOptions(queryClient, `${config.contractsVersion}:${config.buildId}`);

/** Brings back what the last run has seen. A snapshot that cannot be read is as good as none. */
export async function restoreQueryCache(cache: Cache): Promise<void> {
  if (!keepsNothing(cache)) await persistQueryClientRestore(snapshotOptions(cache)).catch(() => {});
}

/** Writes the cache down whenever it changes, until the returned function is called. */
export function keepQueryCache(cache: Cache): () => void {
  return keepsNothing(cache) ? () => {} : persistQueryClientSubscribe(snapshotOptions(cache));
}
