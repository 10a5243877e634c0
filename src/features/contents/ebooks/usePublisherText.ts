import { adaptEbookPublisherDocumentOwnerReader } from '@/features/reader/engine/ownerDocument/ownerReaders';
import type { SelectionUnavailableReason } from '@/features/reader/excerpts/excerpt';
import { readerText } from '../readerText';
import { reloadTexts } from '../reloadTexts';
import { usePublisherDocument, usePublisherMarkdown } from './ebookQueries';

/** Returns the server's name for an edition, or null when the server has no copy of it. */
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
 * A chapter or a preface of the publisher. All users can read the file on the publisher's host. Signed-in users also
 * get the server's copy, of which they can save excerpts. It replaces a file that does not open.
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
  // Only the file has the original formatting. Show the server's plain copy only when the file cannot be loaded.
  const shown = markdown === undefined && !file.isError ? null : (ownText ?? publicText);
  // With these two reasons, the reader does not offer to reload the text, which would not help.
  const unavailableReason: SelectionUnavailableReason =
    variantKey === null ? 'no-server-copy' : 'publisher-not-saveable';
  const text = shown && { ...shown, unavailableReason };
  const reload = (how?: 'quietly') => reloadTexts(copy.data ? [file, copy] : [file], how);
  return {
    text,
    reload,
    /** For the loading and error states, when there is no text. */
    query: {
      data: text ?? undefined,
      error: copy.isFetching ? null : file.error,
      isFetching: file.isFetching || copy.isFetching,
      isPaused: file.isPaused,
      refetch: () => Promise.all([file.refetch(), copy.refetch()]),
    },
  };
}
