import { isRedirected } from '@/core/content/redirects';
import type { PresignedUploadTarget } from '@/core/contract/attachmentUpload';
import { parseUrl } from '@/core/contract/url';

// The app uploads attachments directly to an object store, with a URL that the server has signed.

type RejectionReason =
  | 'policy-missing'
  | 'invalid-target'
  | 'expired'
  | 'body-mismatch'
  | 'forbidden-header'
  | 'redirect'
  | 'http-error'
  | 'status';

export type UploadResult =
  | { state: 'uploaded'; status: number }
  /** The file was not uploaded: no request was sent, or the object store has rejected it. */
  | { state: 'rejected'; reason: RejectionReason; status?: number }
  /** The request failed, but the object store may have the file. Only the server can find out. */
  | { state: 'uncertain'; reason: 'network' | 'aborted' };

type Bytes = Uint8Array<ArrayBuffer>;

async function sendOnce(
  send: typeof fetch,
  url: string,
  init: RequestInit,
  toResult: (response: Response) => UploadResult,
): Promise<UploadResult> {
  try {
    const response = await send(url, init);
    const { status } = response;
    return isRedirected(response, url)
      ? { state: 'rejected', reason: 'redirect', status }
      : toResult(response);
  } catch (error) {
    const isAborted = init.signal?.aborted || (error instanceof Error && error.name === 'AbortError');
    return { state: 'uncertain', reason: isAborted ? 'aborted' : 'network' };
  }
}

export interface ReviewedPutRequest {
  url: string;
  method: string;
  headers: Readonly<Record<string, string>>;
  body: Bytes;
  credentials: RequestCredentials;
  redirect: RequestRedirect;
  signal?: AbortSignal;
  /** Any other status counts as rejected. */
  acceptedStatus: number;
}

export interface ReviewedObjectStorePutPort {
  /** Uploads without any check: the caller has already checked the target. Never throws. */
  put(request: ReviewedPutRequest): Promise<UploadResult>;
}

export function createReviewedObjectStorePutPort(send: typeof fetch = fetch): ReviewedObjectStorePutPort {
  return {
    put: ({ url, acceptedStatus, ...init }) =>
      sendOnce(send, url, init, ({ status }) =>
        status === acceptedStatus
          ? { state: 'uploaded', status }
          : { state: 'rejected', reason: 'status', status },
      ),
  };
}

/** The origins to which files of one kind may be uploaded. */
export interface PresignedUploadPolicy {
  allowedOrigins: readonly string[];
}

export interface PresignedUploadExpectation {
  policyKey: string;
  contentType: string;
  byteLength: number;
}

export interface PresignedUploadPort {
  /** Checks the target and the file before sending anything. Never throws. */
  upload(
    target: PresignedUploadTarget,
    bytes: Bytes,
    expectation: PresignedUploadExpectation,
    signal?: AbortSignal,
  ): Promise<UploadResult>;
}

const isAllowedTarget = (
  { method, url: text }: PresignedUploadTarget,
  { allowedOrigins }: PresignedUploadPolicy,
) => {
  const url = parseUrl(text);
  return (
    method === 'PUT' &&
    url?.protocol === 'https:' &&
    !(url.username || url.password || url.hash) &&
    allowedOrigins.includes(url.origin)
  );
};

/** The object store belongs to another company, so it must not learn who the user is or which installation this is. */
const FORBIDDEN_HEADERS = /^(authorization$|cookie$|x-client-)/i;

export function createPresignedUploadPort(
  send: typeof fetch = fetch,
  now: () => number = Date.now,
  policies: Readonly<Record<string, PresignedUploadPolicy>> = {},
): PresignedUploadPort {
  function findRejection(
    target: PresignedUploadTarget,
    bytes: Bytes,
    { policyKey, contentType, byteLength }: PresignedUploadExpectation,
  ): RejectionReason | null {
    const policy = policies[policyKey];
    const isExpectationValid = contentType !== '' && Number.isSafeInteger(byteLength) && byteLength >= 0;
    if (!policy?.allowedOrigins.length || !isExpectationValid) return 'policy-missing';
    if (!isAllowedTarget(target, policy)) return 'invalid-target';
    if (!(Date.parse(target.expiresAt) > now())) return 'expired';
    if (bytes.length !== byteLength) return 'body-mismatch';
    const headers = Object.entries(target.requiredHeaders);
    if (headers.some(([name]) => FORBIDDEN_HEADERS.test(name))) return 'forbidden-header';
    const type = headers.find(([name]) => name.toLowerCase() === 'content-type')?.[1];
    return type === contentType ? null : 'body-mismatch';
  }

  return {
    async upload(target, body, expectation, signal) {
      const reason = findRejection(target, body, expectation);
      if (reason) return { state: 'rejected', reason };
      const { method, requiredHeaders: headers } = target;
      const url = new URL(target.url).href;
      return sendOnce(
        send,
        url,
        { method, headers, body, credentials: 'omit', redirect: 'manual', signal },
        ({ ok, status }) =>
          ok ? { state: 'uploaded', status } : { state: 'rejected', reason: 'http-error', status },
      );
    },
  };
}
