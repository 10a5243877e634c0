import { HttpProblem } from './problems';

type Respond = () => Response;

/**
 * Runs a request once for each idempotency key. Repeats get the same response, even while the first request is running.
 */
export function createIdempotency() {
  const responses = new Map<string, { fingerprint: string; response: Promise<Respond> }>();

  /** A key that is reused for a different request is an error of the client. */
  return async (key: string, path: string, body: string, run: () => Promise<Respond>): Promise<Respond> => {
    const fingerprint = `${path}\n${body}`;
    let entry = responses.get(key);
    if (!entry) {
      entry = { fingerprint, response: run() };
      responses.set(key, entry);
      // A failed request has changed nothing, so a repeat may run again.
      entry.response.catch(() => responses.delete(key));
    }
    if (entry.fingerprint !== fingerprint) throw new HttpProblem(409, conflictCode(path));
    return entry.response;
  };
}

function conflictCode(path: string): string {
  const family = /\/(apple|google|messaging|inbox|research|engagement|attachment)s?(\/|$)/.exec(path)?.[1];
  return family ? `${family.toUpperCase()}_IDEMPOTENCY_CONFLICT` : 'IDEMPOTENCY_PAYLOAD_MISMATCH';
}
