import { newIdempotencyKey } from './idempotencyKey';

/**
 * Gives a request that the server may have or not the same idempotency key at its next try. `request` tells one request
 * from another.
 */
export function createRequestKeys() {
  const unconfirmed = new Map<string, string>();

  return async function withKey<Result>(
    request: object | string,
    send: (key: string) => Promise<Result>,
  ): Promise<Result> {
    const name = JSON.stringify(request);
    const key = unconfirmed.get(name) ?? newIdempotencyKey();
    unconfirmed.set(name, key);
    const result = await send(key);
    unconfirmed.delete(name);
    return result;
  };
}
