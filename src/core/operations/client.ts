import { isPortal, TransportError } from '@/core/contract/callErrors';
import type { OperationMethod } from '@/core/contract/registry';
import { type Line, openConnection } from './connection';
import { getOperation } from './lookup';
import { fillPath } from './pathGuard';
import { createPipelineFetch, type PipelineFetch } from './pipeline';
import type { Invoke, InvokeOptions, OperationResult, PipelineDependencies } from './types';

type Method = Uppercase<OperationMethod>;

/** One function per HTTP method, each over a path template. */
export type PathClient = Record<
  Method,
  <Data>(pathTemplate: string, init?: InvokeOptions) => Promise<OperationResult<Data>>
>;

export interface OperationClient {
  client: PathClient;
  invoke: Invoke;
  /** For public reads that must go out without the user's token. */
  invokePublicAnonymous: Invoke;
  pipelineFetch: PipelineFetch;
}

function queryString(values: Record<string, string | number | undefined> = {}): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(values)) {
    if (value !== undefined) query.set(name, String(value));
  }
  const text = query.toString();
  return text && `?${text}`;
}

async function readData(response: Response, line: Line, parseAs?: 'text'): Promise<unknown> {
  const { status } = response;
  const requestId = response.headers.get('x-request-id');
  const text = await line.text(response, { status, requestId });
  if (!text) return undefined;
  if (parseAs === 'text' && !isPortal(response)) return text;
  try {
    return JSON.parse(text);
  } catch (cause) {
    // The page of some network's sign-in, for one, arrives as a success.
    throw new TransportError('non-json', { message: `non-JSON body (${status})`, status, requestId, cause });
  }
}

function createPathClient(baseUrl: string, send: PipelineFetch): PathClient {
  const over =
    (method: Method) =>
    async <Data>(pathTemplate: string, init: InvokeOptions = {}): Promise<OperationResult<Data>> => {
      const { params, body, parseAs } = init;
      const url = `${baseUrl}${fillPath(pathTemplate, params?.path)}${queryString(params?.query)}`;
      const line = openConnection(init.signal);
      try {
        const response = await send(url, {
          method,
          headers: params?.header,
          body: body === undefined ? undefined : JSON.stringify(body),
          signal: line.signal,
        });
        return { data: (await readData(response, line, parseAs)) as Data | undefined, response };
      } finally {
        line.close();
      }
    };
  return {
    GET: over('GET'),
    POST: over('POST'),
    PUT: over('PUT'),
    PATCH: over('PATCH'),
    DELETE: over('DELETE'),
    HEAD: over('HEAD'),
  };
}

const invokeOver =
  (client: PathClient): Invoke =>
  async (operationId, init) => {
    const { method, path } = getOperation(operationId);
    return client[method.toUpperCase() as Method](path, init);
  };

/** Calls the server by operation id. Whatever the pipeline throws comes out unchanged. */
export function createOperationClient(dependencies: PipelineDependencies): OperationClient {
  const { apiOrigin } = dependencies.config;
  const pipelineFetch = createPipelineFetch(dependencies);
  const client = createPathClient(apiOrigin, pipelineFetch);
  const anonymousFetch = createPipelineFetch({ ...dependencies, authMode: 'omit-public-anonymous' });
  return {
    client,
    invoke: invokeOver(client),
    invokePublicAnonymous: invokeOver(createPathClient(apiOrigin, anonymousFetch)),
    pipelineFetch,
  };
}

/** The data of an answer that must have some; nothing for a 204. */
export function unwrap<Data>({ data, response }: OperationResult<Data>): Data {
  if (data === undefined && response.status !== 204) {
    throw new Error(`operation returned no data (status ${response.status})`);
  }
  return data as Data;
}
