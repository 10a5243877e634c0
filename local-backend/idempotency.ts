import { HttpProblem } from './problems';

type Respond = () => Response;

/**
 * Runs a request once for each idempotency key. Repeats get the same response, even while the first request is running.
 */
export function createIdempotency() {
  const answers = new Map<string, { fingerprint: string; answer: Promise<Respond> }>();

  /** A key that is reused for a different request is an error of the client. */
  return async (key: string, path: string, body: string, run: () => Promise<Respond>): Promise<Respond> => {
    const fingerprint = `${path}\n${body}`;
    let known = answers.get(key);
    if (!known) {
      known = { fingerprint, answer: run() };
      answers.set(key, known);
      // A failed request has changed nothing, so a repeat may run again.
      known.answer.catch(() => answers.delete(key));
    }
    if (known.fingerprint !== fingerprint) throw new HttpProblem(409, conflictCode(path));
    return known.answer;
  };
}

function conflictCode(path: string): string {
  const family = /\/(apple|google|messaging|inbox|research|engagement|attachment)s?(\/|$)/.exec(path)?.[1];
  return family ? `${family.toUpperCase()}_IDEMPOTENCY_CONFLICT` : 'IDEMPOTENCY_PAYLOAD_MISMATCH';
}
