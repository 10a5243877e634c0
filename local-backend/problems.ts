/** An error response. A handler must throw it before it changes anything. */
export class HttpProblem extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string = code,
    readonly details?: Record<string, unknown>,
  ) {
    super(message);
  }
}

export function invalid(fields: Record<string, string>): HttpProblem {
  return new HttpProblem(422, 'VALIDATION_ERROR', 'the request is not valid', { fields });
}

export function notFound(what = 'record'): HttpProblem {
  return new HttpProblem(404, 'NOT_FOUND', `no such ${what}`);
}
