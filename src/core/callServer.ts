import { type InvokeOptions, type OperationId, unwrap } from '@/core/operations';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { services } from '@/core/services';

/** Calls an operation and gives the data of its answer. Fails with whatever the request road throws. */
export async function callServer<Data>(operationId: OperationId, init?: InvokeOptions): Promise<Data> {
  return unwrap(await services().invoke<Data>(operationId, init));
}

/** Names one action of the user: the server does it once, however often the request arrives. */
export const idempotencyHeader = (key = newIdempotencyKey()) => ({ 'Idempotency-Key': key });
