import { isWifiSignInPage, TransportError } from '@/core/contract/callErrors';
import type { OperationMethod } from '@/core/contract/registry';
import type { Connection } from './connection';
import { getOperation } from './lookup';
import { fillPath } from './pathGuard';
import { createPipeline, type Pipeline } from './pipeline';
import type { Invoke, InvokeOptions, OperationResult, PipelineDependencies } from './types';

type Method = Uppercase<OperationMethod>;

/** One function for each HTTP method. They take a path template and its values. */
export type PathClient = Record<
  Method,
  <Data>(pathTemplate: string, init?: InvokeOptions) => Promise<OperationResult<Data>>
>;

/**
 * Like `fetch`, but only for the operations of the server, and with the token refresh and the retries of the pipeline.
 * The caller reads the response.
 */
export type PipelineFetch = (input: RequestInfo | URL, init?: RequestInit) => Promise<Response>;

export interface OperationClient {
  client: PathClient;
  invoke: Invoke;
  /** For public reads that must not carry the user's token. */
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

async function readData(response: Response, connection: Connection, parseAs?: 'text'): Promise<unknown> {
  const { status } = response;
  const requestId = response.headers.get('x-request-id');
  const text = await connection.text(response, { status, requestId });
  if (!text) return undefined;
  if (parseAs === 'text' && !isWifiSignInPage(response)) return text;
  try {
    return JSON.parse(text);
  } catch (cause) {
    // A lost connection can look like the end of the body. Anything else is not from the server, such as the sign-in page
    // of a WiFi network, which arrives with status 200.
    const kind = /^\s*[[{]/.test(text) ? 'network' : 'non-json';
    throw new TransportError(kind, { message: `non-JSON body (${status})`, status, requestId, cause });
  }
}

function createPathClient(baseUrl: string, send: Pipeline): PathClient {
  const createMethod =
    (method: Method) =>
    async <Data>(pathTemplate: string, init: InvokeOptions = {}): Promise<OperationResult<Data>> => {
      const { params, body, parseAs, signal } = init;
      const url = `${baseUrl}${fillPath(pathTemplate, params?.path)}${queryString(params?.query)}`;
      const text = body === undefined ? undefined : JSON.stringify(body);
      return send(
        url,
        { method, headers: params?.header, body: text, signal },
        async (response, connection) => ({
          data: (await readData(response, connection, parseAs)) as Data | undefined,
          response,
        }),
      );
    };
  return {
    GET: createMethod('GET'),
    POST: createMethod('POST'),
    PUT: createMethod('PUT'),
    PATCH: createMethod('PATCH'),
    DELETE: createMethod('DELETE'),
    HEAD: createMethod('HEAD'),
  };
}

const createInvoke =
  (client: PathClient): Invoke =>
  async (operationId, init) => {
    const { method, path } = getOperation(operationId);
    return client[method.toUpperCase() as Method](path, init);
  };

/** Calls the server by operation ID. Errors of the pipeline are passed on unchanged. */
export function createOperationClient(dependencies: PipelineDependencies): OperationClient {
  const { apiOrigin } = dependencies.config;
  const send = createPipeline(dependencies);
  const client = createPathClient(apiOrigin, send);
  const sendAnonymously = createPipeline({ ...dependencies, authMode: 'omit-public-anonymous' });
  return {
    client,
    invoke: createInvoke(client),
    invokePublicAnonymous: createInvoke(createPathClient(apiOrigin, sendAnonymously)),
    pipelineFetch: (input, init = {}) => send(input, init, async (response) => response),
  };
}

/** Returns the data of a response, and undefined for a 204. Throws when any other response has no data. */
export function unwrap<Data>({ data, response }: OperationResult<Data>): Data {
  if (data === undefined && response.status !== 204) {
    throw new Error(`operation returned no data (status ${response.status})`);
  }
  return data as Data;
}
