import { encodePageRef, type PageRef } from '@/core/content/pageRef';
import { pushScreen } from '@/shell/openScreen';
import { addQuote } from './writing';

/** Opens the comments of a page, with a quote from the page in the field. */
export function quoteInComment(page: PageRef, words: string): void {
  addQuote(page, words);
  pushScreen('ENGAGEMENT_COMMENTS', { pageRef: encodePageRef(page) });
}
