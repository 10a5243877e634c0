import type { Answer, ServerOperation } from '@/core/contract/serverOperations';
import { type CallArguments, createServerCall } from '@/core/operations/serverCall';
import { services } from '@/core/services';

/**
 * Calls an operation of the server: `callServer('getNote', { params: { id } })`. Fails with whatever the request road
 * throws, and when the answer is not what the contract says.
 */
export const callServer = <Id extends ServerOperation>(
  operationId: Id,
  ...options: CallArguments<Id>
): Promise<Answer<Id>> => createServerCall(services().invoke)(operationId, ...options);
