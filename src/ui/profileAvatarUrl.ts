import { getBuildConfig } from '@/core/config/buildConfig';

/** A secure absolute address for what the server names as an avatar, or null when there is none to trust. */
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
