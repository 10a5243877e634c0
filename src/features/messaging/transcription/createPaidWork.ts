import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { isRefusal } from '@/core/unsent';
import { type Job, untilSettled } from './untilSettled';

/**
 * Work that costs credits. Until it is over, asking for the same again is the same request: the server does it once, and
 * is paid once. `isOver` says after which status another request is another piece of work.
 */
export function createPaidWork(isOver: (status: string) => boolean) {
  const keys = new Map<string, string>();

  return async function work<Record extends Job>(
    messageId: string,
    begin: (key: string) => Promise<Record>,
    read: (requestId: string) => Promise<Record>,
  ): Promise<Record> {
    const name = `${principalOf(services().session)} ${messageId}`;
    const key = keys.get(name) ?? newIdempotencyKey();
    keys.set(name, key);
    try {
      const job = await untilSettled(await begin(key), read);
      if (isOver(job.status)) keys.delete(name);
      return job;
    } catch (error) {
      if (isRefusal(error)) keys.delete(name);
      throw error;
    }
  };
}
