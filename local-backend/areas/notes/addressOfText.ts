/*
 * Chooses the app path for the source of an excerpt by its kind of page.
 */
import type { SelectionExcerptRequest } from '@/core/contract/records/notes';
import { addressOfChapter } from '../books';

/** The app's page with the text that an excerpt comes from. */
export function addressOfText({ source }: SelectionExcerptRequest): string {
  const { pageRef, chapterKey } = source;
  // Encoded so that a slash or question mark in an id can't break the path. Ebooks pass on the
  // plain id.
  const id = encodeURIComponent(pageRef.pageId);
  switch (pageRef.surface) {
    case 'archive':
      return `/contents/archive/${id}`;
    case 'wiki':
      return `/contents/wiki/${id}`;
    case 'scripture':
      return `/contents/scriptures/${id}`;
    case 'ebook':
      return addressOfChapter(pageRef.pageId, chapterKey);
  }
}
