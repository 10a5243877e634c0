export class PathNotAllowedError extends Error {
  override readonly name = 'PathNotAllowedError';

  constructor(path: string, reason: string) {
    super(`${reason}: ${path}`);
  }
}

const BARE_API_BASES = ['/api', '/api/v1', '/api/', '/api/v1/'];

const DENIED_PREFIXES = [
  '/_sidecar/',
  '/internal/',
  '/api/v1/internal/',
  '/api/internal/',
  '/api/v1/admin/',
  '/api/admin/',
];

/** Returns the path, with the API version added if it is missing. Throws for paths that the app must not call. */
export function guardMobilePath(path: string): string {
  const beginsWith = (prefix: string) => path.startsWith(prefix);

  if (typeof path !== 'string' || !beginsWith('/')) {
    throw new PathNotAllowedError(path, 'path must be absolute');
  }
  if (path.includes('..') || path.includes('//')) {
    throw new PathNotAllowedError(path, 'path contains traversal');
  }
  if (BARE_API_BASES.includes(path)) {
    throw new PathNotAllowedError(path, 'bare API base is not an operation');
  }
  if (DENIED_PREFIXES.some(beginsWith)) {
    throw new PathNotAllowedError(path, 'path is outside the mobile allowlist');
  }
  if (beginsWith('/api/v1/v1/') || beginsWith('/api/v1/api/')) {
    throw new PathNotAllowedError(path, 'double v1 prefix');
  }
  if (beginsWith('/api/v1/') || path === '/health' || beginsWith('/s/')) return path;
  if (beginsWith('/api/')) return `/api/v1/${path.slice('/api/'.length)}`;
  throw new PathNotAllowedError(path, 'path is outside the mobile allowlist');
}

/**
 * Fills the "{name}" placeholders of a path template. Throws for "." and "..": a URL drops them even when they are
 * encoded, and the rest of the path may be another operation.
 */
export function fillPath(template: string, values: Record<string, string | number> = {}): string {
  return template.replace(/\{([^}]+)\}/g, (_, name: string) => {
    const value = values[name];
    if (value === undefined) throw new TypeError(`no value for "${name}" in ${template}`);
    if (value === '.' || value === '..') {
      throw new PathNotAllowedError(template.replace(`{${name}}`, value), 'path contains traversal');
    }
    return encodeURIComponent(value);
  });
}
