import { isRecord } from '@/core/isRecord';

/** The route to open after a sign-in. Its parameters are either in `params` or already part of the path. */
export interface LoginIntent {
  pathname: string;
  params?: Record<string, string>;
}

/** The parameters of the login screen. Links from outside may contain any values. */
export interface LoginParams {
  intentPath?: string;
  intentParams?: string;
}

// Allows only paths of this app: a second slash would start a host name, and URL parsers drop or replace some
// characters.
const IN_APP_PATH = /^\/(?![/\\])[ -~\u00a0-\uffff]*$/;

export const intentParamsOf = (intent?: LoginIntent): LoginParams =>
  intent ? { intentPath: intent.pathname, intentParams: JSON.stringify(intent.params ?? {}) } : {};

/** Returns null when the parameters contain no route of this app. */
export function readIntent({ intentPath, intentParams }: LoginParams): Required<LoginIntent> | null {
  // In a link that contains a parameter twice, its value is a list.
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
