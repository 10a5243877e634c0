import { setTimeout } from 'node:timers/promises';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { Context } from 'hono';
import type { Environment } from './environment';
import { HttpProblem } from './problems';

/** Does the work for one answer, unless a fault was asked for. */
export async function misbehave(
  c: Context<Environment>,
  target: string,
  work: () => Promise<Response>,
): Promise<Response> {
  const { misbehaviour } = c.var;
  const { hasPortal, restsForSeconds } = misbehaviour.line;
  if (hasPortal) return c.html('<!doctype html><title>WiFi</title><h1>Sign in to this network</h1>');
  if (misbehaviour.losesNext()) return dropConnection(c);
  if (restsForSeconds && !target.startsWith('https://')) {
    throw new HttpProblem(503, 'UPSTREAM_ERROR', 'back soon', { retryAfterSeconds: restsForSeconds });
  }
  const fault = misbehaviour.take(target);
  if (!fault) return work();
  // Nobody has to wait for an answer that its asker has given up.
  if (fault.delayMs) await setTimeout(fault.delayMs, undefined, { ref: false });
  if (fault.drop === 'request') return dropConnection(c);
  if (fault.status) {
    throw new HttpProblem(fault.status, fault.code ?? 'UPSTREAM_ERROR', fault.message, fault.details);
  }
  if ('answer' in fault) return Response.json(fault.answer);
  const response = await work();
  if (fault.drop !== 'answer') return response;
  // A reply that is still being written learns that nobody listens.
  response.body?.cancel().catch(() => {});
  return dropConnection(c);
}

/**
 * A browser sends a request again by itself when the connection just closes; an answer that is not HTTP it
 * gives up on.
 */
export function dropConnection(c: Context<Environment>): Response {
  c.env.outgoing.socket?.end('dropped\r\n\r\n');
  return RESPONSE_ALREADY_SENT;
}
