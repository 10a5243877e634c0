import type { ServerResponse } from 'node:http';
import { setTimeout } from 'node:timers/promises';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { Context } from 'hono';
import type { FlagKey } from '@/core/config/flagDefinitions';
import type { Fault } from './control';
import type { Environment } from './environment';
import { HttpProblem } from './operation';

/** What the control route has asked to go wrong. */
export function createMisbehaviour() {
  let faults: (Fault & { times: number })[] = [];
  const streams = new Set<ServerResponse>();

  return {
    apiReachable: true,
    minimumVersion: null as string | null,
    secureStoreWorks: true,
    flags: {} as Partial<Record<FlagKey, boolean>>,

    add(fault: Fault): void {
      faults.push({ ...fault, times: fault.times ?? 1 });
    },
    clear(): void {
      faults = [];
    },
    /** The fault that spoils this answer, counted down. */
    take(target: string): Fault | undefined {
      const fault = faults.find(({ on }) =>
        on.startsWith('https://') ? target.startsWith(on) : target === on,
      );
      if (fault && --fault.times === 0) faults.splice(faults.indexOf(fault), 1);
      return fault;
    },

    watchStream(stream: ServerResponse): void {
      streams.add(stream);
      stream.on('close', () => streams.delete(stream));
    },
    cutStreams(): void {
      for (const stream of streams) stream.destroy();
    },
  };
}

export type Misbehaviour = ReturnType<typeof createMisbehaviour>;

/** Does the work for one answer, unless a fault was asked for. */
export async function misbehave(
  c: Context<Environment>,
  target: string,
  work: () => Promise<Response>,
): Promise<Response> {
  const fault = c.var.misbehaviour.take(target);
  if (!fault) return work();
  // Nobody has to wait for an answer that its asker has given up.
  if (fault.delayMs) await setTimeout(fault.delayMs, undefined, { ref: false });
  if (fault.drop === 'request') return dropConnection(c);
  if (fault.status) {
    throw new HttpProblem(fault.status, fault.code ?? 'UPSTREAM_ERROR', fault.message, fault.details);
  }
  if ('answer' in fault) return Response.json(fault.answer);
  const response = await work();
  return fault.drop === 'answer' ? dropConnection(c) : response;
}

/** A browser sends a request again by itself when the connection just closes; an answer that is not HTTP it gives up on. */
export function dropConnection(c: Context<Environment>): Response {
  c.env.outgoing.socket?.end('dropped\r\n\r\n');
  return RESPONSE_ALREADY_SENT;
}
