import { getBuildConfig } from '@/core/config/buildConfig';

/** Returns the absolute https URL of an avatar, or null when the server's value is missing or not safe to load. */
export function resolveProfileAvatarUrl(raw: string | null | undefined, apiOrigin?: string): string | null {
  const text = raw?.trim();
  if (!text || text.startsWith('//')) return null;
  try {
    const url = text.startsWith('/')
      ? new URL(text, `${apiOrigin ?? getBuildConfig().apiOrigin}/`)
      : new URL(text);
    return url.protocol === 'https:' && !url.username && !url.password ? url.href : null;
  } catch {
    return null;
  }
}
