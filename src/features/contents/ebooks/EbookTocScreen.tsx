import { useScreenGuard } from '@/core/navigation/useScreenGuard';
import { Page } from '@/shell/Page';
import { EmptyState } from '@/ui/state';
import { ReaderScope } from '../ReaderScope';
import { BACK_TO_SHELF, EbookPage } from './EbookPage';

interface EbookTocScreenProps {
  slug: string;
  /** Opens this chapter at these words. */
  chapter?: number;
  opensAtWords?: string;
}

export function EbookTocScreen({ slug, chapter, opensAtWords }: EbookTocScreenProps) {
  if (useScreenGuard('EBOOK_TOC').kind === 'flag-off') {
    return (
      <Page title="电子书">
        <EmptyState title="这项功能尚未开放" hint="电子书阅读暂未上线。" action={BACK_TO_SHELF} />
      </Page>
    );
  }
  return (
    <ReaderScope key={slug}>
      <EbookPage slug={slug} chapter={chapter} opensAtWords={opensAtWords} />
    </ReaderScope>
  );
}
