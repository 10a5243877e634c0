import { usePublicQuery, useUserQuery } from '@/core/serverQueries';

/** The text of a scripture, for everybody. */
export const useScripturePage = (slug: string) =>
  usePublicQuery('getScripturePage', { params: { slug }, enabled: slug !== '' });

/** The same text for whoever is signed in: excerpts of it can be saved. It goes with the reader. */
export const useScriptureReaderDocument = (
  slug: string,
  contentLocale: 'zh-Hans' | 'zh-Hant',
  enabled = true,
) =>
  useUserQuery('getScriptureReaderDocument', {
    params: { slug, contentLocale },
    enabled: enabled && slug !== '',
    gcTime: 0,
    retry: false,
  });
