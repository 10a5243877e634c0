import { callServer } from '@/core/callServer';
import { withDisplayTitle } from '@/core/content/contentTitle';
import type { ArchivePage } from '@/core/contract/records/videos';
import type { Params } from '@/core/contract/serverOperations';
import { PAGE_SIZE } from './archiveOrder';

/** A page of the archive, without the playlists. Only the catalogue needs them. */
export const fetchPublicVideos = async (request?: Params<'listPublicVideos'>): Promise<ArchivePage> => ({
  ...(await fetchCatalogPage(request)),
  playlists: [],
});

export async function fetchCatalogPage({
  page = 1,
  pageSize = PAGE_SIZE,
  playlistId,
  q,
}: Params<'listPublicVideos'> = {}): Promise<ArchivePage> {
  const response = await callServer('listPublicVideos', {
    params: { page, pageSize, playlistId, q: q || undefined },
  });
  return { ...response, items: response.items.map(withDisplayTitle) };
}
