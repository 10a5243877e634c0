import { HttpProblem } from './problems';

type Respond = () => Response;

/** What was done for a key is not done again for its repeats, also while it is still being done. */
export function createIdempotency() {
  const answers = new Map<string, { fingerprint: string; answer: Promise<Respond> }>();

  /** `fingerprint` stands for what was asked: a key that comes back with another request is a mistake of the caller. */
  return async (key: string, path: string, body: string, run: () => Promise<Respond>): Promise<Respond> => {
    const fingerprint = `${path}\n${body}`;
    let known = answers.get(key);
    if (!known) {
      known = { fingerprint, answer: run() };
      answers.set(key, known);
      // A failure has changed nothing, so a repeat may succeed.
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
