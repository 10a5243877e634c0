import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { Context } from 'hono';
import type { Environment } from './environment';
import { HttpProblem } from './problems';

/** Runs `work` and returns its response, unless a fault or a network condition applies to the request. */
export async function applyFaults(
  c: Context<Environment>,
  target: string,
  work: () => Promise<Response>,
): Promise<Response> {
  const { testConditions } = c.var;
  const { hasCaptivePortal, maintenanceSeconds } = testConditions.network;
  if (hasCaptivePortal) return c.html('<!doctype html><title>WiFi</title><h1>Sign in to this network</h1>');
  if (testConditions.dropsNext()) return dropConnection(c);
  if (maintenanceSeconds && !target.startsWith('https://')) {
    throw new HttpProblem(503, 'UPSTREAM_ERROR', 'back soon', { retryAfterSeconds: maintenanceSeconds });
  }
  const fault = testConditions.take(target);
  if (!fault) return work();
  if (fault.delayMs) await testConditions.delay(fault.delayMs);
  if (fault.drop === 'request') return dropConnection(c);
  if (fault.status) {
    throw new HttpProblem(fault.status, fault.code ?? 'UPSTREAM_ERROR', fault.message, fault.details);
  }
  if ('response' in fault) return Response.json(fault.response);
  const response = await work();
  if (fault.drop === 'rest') return breakOff(response);
  if (fault.drop !== 'response') return response;
  // A reply that is still being written has to stop as if the client had disconnected.
  response.body?.cancel().catch(() => {});
  return dropConnection(c);
}

/** Sends the first half of a response, although its headers declare the whole length. */
async function breakOff(response: Response): Promise<Response> {
  // The response to a HEAD request declares the length of the file, but has no body.
  if (!response.body) return response;
  const body = await response.arrayBuffer();
  const headers = new Headers(response.headers);
  headers.set('Content-Length', String(body.byteLength));
  headers.set('Connection', 'close');
  return new Response(body.slice(0, body.byteLength / 2), { status: response.status, headers });
}

/**
 * When a connection just closes, a browser silently sends the request again. It does not after a response that is not
 * valid HTTP.
 */
export function dropConnection(c: Context<Environment>): Response {
  c.env.outgoing.socket?.end('dropped\r\n\r\n');
  return RESPONSE_ALREADY_SENT;
}
