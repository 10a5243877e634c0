import { adaptEbookPublisherDocumentOwnerReader } from '@/features/reader/engine/ownerDocument/ownerReaders';
import { readerText } from '../readerText';
import { reloadTexts } from '../reloadTexts';
import { usePublisherDocument, usePublisherMarkdown } from './ebookQueries';

/** The editions of which the server has a copy, as it names them. */
const variantKeyOf = (variant: string | null | undefined): string | null => {
  if (!variant) return 'default';
  return ['zh-Hans', 'zh-Hant'].includes(variant) ? variant : null;
};

interface PublisherTextRequest {
  slug: string;
  variant: string | null | undefined;
  /** The number of a chapter, or "preface"; null for none. */
  documentKey: string | null;
  url: string | null | undefined;
}

/**
 * A chapter or a preface of the publisher. Everybody reads the file on its host; the server's copy of the
 * same words adds for whoever is signed in that excerpts can be saved, and stands in for a file that does not
 * open.
 */
export function usePublisherText({ slug, variant, documentKey, url }: PublisherTextRequest) {
  const variantKey = variantKeyOf(variant);
  const file = usePublisherMarkdown(documentKey === null ? null : url);
  const copy = usePublisherDocument({ editionSlug: slug, documentKey, variantKey });

  const result =
    copy.data && documentKey !== null && variantKey !== null
      ? adaptEbookPublisherDocumentOwnerReader(copy.data, { editionSlug: slug, documentKey, variantKey })
      : null;
  const markdown = file.data;
  const canShowCopy = result !== null && (result.kind === 'verified' || markdown === undefined);
  const ownText =
    canShowCopy && result.text !== ''
      ? readerText(
          result,
          markdown === undefined ? undefined : { source: markdown, authority: 'projection-parity' },
        )
      : null;
  const publicText = markdown === undefined ? null : { body: markdown, markdown: true };
  // The file is the text as it was set. Its plain copy is only worth showing when there will be none.
  const shown = markdown === undefined && !file.isError ? null : (ownText ?? publicText);
  // Whoever cannot save excerpts of a book could not do so either after opening it again.
  const text = shown && { ...shown, unavailableReason: 'publisher-not-saveable' as const };
  const reload = (how?: 'quietly') => reloadTexts(copy.data ? [file, copy] : [file], how);
  return {
    text,
    reload,
    /** For the states in which there is no text. */
    query: {
      data: text ?? undefined,
      error: copy.isFetching ? null : file.error,
      isFetching: file.isFetching || copy.isFetching,
      isPaused: file.isPaused,
      refetch: () => Promise.all([file.refetch(), copy.refetch()]),
    },
  };
}
