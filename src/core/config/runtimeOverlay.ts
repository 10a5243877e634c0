import { isRecord } from '@/core/isRecord';

/** The parts of the public runtime configuration that the app uses. */
export interface RuntimeOverlay {
  copy: Record<string, string>;
  policy: Record<string, string | number | boolean>;
  etag: string | null;
}

export const RUNTIME_CONFIG_ALLOWLIST = ['copy.app', 'client.policy'] as const;

export const EMPTY_RUNTIME_OVERLAY: Readonly<RuntimeOverlay> = Object.freeze({
  copy: Object.freeze({}),
  policy: Object.freeze({}),
  etag: null,
});

const MAX_ENTRIES = 200;
const MAX_KEY_LENGTH = 100;
const MAX_TEXT_LENGTH = 2000;
const MAX_DEPTH = 5;
const FORBIDDEN_KEYS = new Set(['__proto__', 'prototype', 'constructor']);

const isKey = (key: string) => key.length <= MAX_KEY_LENGTH && !FORBIDDEN_KEYS.has(key);
const isText = (value: unknown): value is string =>
  typeof value === 'string' && value.length <= MAX_TEXT_LENGTH;

/** Adds the texts in `source` to `copy`, with their path as the key: `home.title`. */
function collectCopy(
  source: Record<string, unknown>,
  copy: Record<string, string>,
  prefix = '',
  depth = 1,
): void {
  for (const [key, value] of Object.entries(source)) {
    if (Object.keys(copy).length >= MAX_ENTRIES) return;
    if (!isKey(key)) continue;
    const fullKey = prefix ? `${prefix}.${key}` : key;
    if (isText(value)) copy[fullKey] = value;
    else if (isRecord(value) && depth < MAX_DEPTH) collectCopy(value, copy, fullKey, depth + 1);
  }
}

function readPolicy(source: Record<string, unknown>): RuntimeOverlay['policy'] {
  const policy: RuntimeOverlay['policy'] = {};
  for (const [key, value] of Object.entries(source).slice(0, MAX_ENTRIES)) {
    if (isKey(key) && (isText(value) || Number.isFinite(value) || typeof value === 'boolean')) {
      policy[key] = value as string | number | boolean;
    }
  }
  return policy;
}

/** Reads the known namespaces from a server response and drops texts that are too long. Never throws. */
export function sanitizeRuntimeOverlay(body: unknown, etag: string | null = null): RuntimeOverlay {
  const overlay: RuntimeOverlay = { copy: {}, policy: {}, etag };
  if (!isRecord(body)) return overlay;
  const namespaces = [body.namespaces, body.config].find(isRecord) ?? body;
  const [copy, policy] = RUNTIME_CONFIG_ALLOWLIST.map((name) => namespaces[name]);
  if (isRecord(copy)) collectCopy(copy, overlay.copy);
  if (isRecord(policy)) overlay.policy = readPolicy(policy);
  return overlay;
}
