import type { PermissionResponse } from './types';

/** A user needs longer than this to answer a permission dialog. */
const MIN_ANSWER_MS = 500;

type Permission = 'camera' | 'microphone' | 'notifications';

/**
 * Permissions that were denied so quickly that no dialog can have been shown. Only the system's settings can change
 * them.
 */
const instantDenials = new Set<Permission>();

/** Call it before opening the system's settings, because the user may allow the permission there. */
export const clearInstantDenials = (): void => instantDenials.clear();

// On Android, `canAskAgain` is also false after a dismissed dialog, and after "only this time". Only another request
// shows whether the system still asks.
const correctCanAskAgain = <Response extends PermissionResponse>(
  permission: Permission,
  response: Response,
) => ({
  ...response,
  canAskAgain: !instantDenials.has(permission),
});

/** Returns the permission without asking the user. */
export const readPermission = async <Response extends PermissionResponse>(
  permission: Permission,
  read: () => Promise<Response>,
): Promise<Response> => correctCanAskAgain(permission, await read());

export async function askPermission<Response extends PermissionResponse>(
  permission: Permission,
  request: () => Promise<Response>,
): Promise<Response> {
  const startedAt = performance.now();
  const response = await request();
  if (response.granted || performance.now() - startedAt >= MIN_ANSWER_MS) instantDenials.delete(permission);
  else instantDenials.add(permission);
  return correctCanAskAgain(permission, response);
}
