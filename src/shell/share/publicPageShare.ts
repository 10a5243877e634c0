import { parseUrl } from '@/core/contract/url';

export interface PublicPage {
  title: string;
  url: string;
}

export type ShareOutcome = 'shared' | 'dismissed';

/** `message` contains the title and the URL, for systems that share a text. */
export type OpenShareSheet = (page: PublicPage & { message: string }) => Promise<ShareOutcome>;

function isShareable({ title, url: text }: PublicPage): boolean {
  const url = parseUrl(text);
  return (
    url?.protocol === 'https:' &&
    !(url.username || url.password || url.hash) &&
    url.href === text &&
    title.trim() !== ''
  );
}

export const createPublicPageShare = (openShareSheet: OpenShareSheet) => async (page: PublicPage) => {
  if (!isShareable(page)) throw new Error('invalid public page share URL');
  return openShareSheet({ ...page, message: `${page.title} ${page.url}` });
};
