import { newIdempotencyKey } from './idempotencyKey';
import { needsSameKey } from './needsSameKey';

/**
 * Keeps the idempotency key of a request until the server has given a definite response, so that a retry uses the same
 * one. `request` identifies the request. Its key is also kept after a response for which `isFinal` returns false.
 */
export function createIdempotencyKeys() {
  const unconfirmed = new Map<string, string>();

  return async function withKey<Result>(
    request: object | string,
    send: (key: string) => Promise<Result>,
    isFinal: (result: Result) => boolean = () => true,
  ): Promise<Result> {
    const id = JSON.stringify(request);
    const key = unconfirmed.get(id) ?? newIdempotencyKey();
    unconfirmed.set(id, key);
    try {
      const result = await send(key);
      if (isFinal(result)) unconfirmed.delete(id);
      return result;
    } catch (error) {
      if (!needsSameKey(error)) unconfirmed.delete(id);
      throw error;
    }
  };
}

export type WithIdempotencyKey = ReturnType<typeof createIdempotencyKeys>;
