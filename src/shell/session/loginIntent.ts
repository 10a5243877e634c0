import { isRecord } from '@/core/isRecord';

/** The route to go on at after a sign-in, as a template with its parameters or filled in. */
export interface LoginIntent {
  pathname: string;
  params?: Record<string, string>;
}

/** What the login screen is opened with. A link from outside can open it too, with anything in here. */
export interface LoginParams {
  intentPath?: string;
  intentParams?: string;
}

// One "/" and no second one, which would begin the name of a host; nothing that a URL parser drops or turns.
const IN_APP_PATH = /^\/(?![/\\])[ -~\u00a0-\uffff]*$/;

export const intentParamsOf = (intent?: LoginIntent): LoginParams =>
  intent ? { intentPath: intent.pathname, intentParams: JSON.stringify(intent.params ?? {}) } : {};

/** Null when there is no route of this app to go on at. */
export function readIntent({ intentPath, intentParams }: LoginParams): Required<LoginIntent> | null {
  // A link that names a parameter twice makes it a list.
  if (typeof intentPath !== 'string' || !IN_APP_PATH.test(intentPath)) return null;
  return { pathname: intentPath, params: parseParams(intentParams) };
}

function parseParams(text?: string): Record<string, string> {
  try {
    const params: unknown = JSON.parse(text || '{}');
    return isRecord(params) ? (params as Record<string, string>) : {};
  } catch {
    return {};
  }
}
