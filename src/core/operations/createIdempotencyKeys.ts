import { newIdempotencyKey } from './idempotencyKey';
import { needsSameKey } from './needsSameKey';

/**
 * Gives a request that the server may have or not the same idempotency key at its next try. `request` tells one request
 * from another; `isOver` says whether what it has begun is done with.
 */
export function createIdempotencyKeys() {
  const unconfirmed = new Map<string, string>();

  return async function withKey<Result>(
    request: object | string,
    send: (key: string) => Promise<Result>,
    isOver: (result: Result) => boolean = () => true,
  ): Promise<Result> {
    const name = JSON.stringify(request);
    const key = unconfirmed.get(name) ?? newIdempotencyKey();
    unconfirmed.set(name, key);
    try {
      const result = await send(key);
      if (isOver(result)) unconfirmed.delete(name);
      return result;
    } catch (error) {
      if (!needsSameKey(error)) unconfirmed.delete(name);
      throw error;
    }
  };
}

export type RequestKeys = ReturnType<typeof createIdempotencyKeys>;
