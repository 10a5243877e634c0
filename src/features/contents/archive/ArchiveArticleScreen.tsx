import { useArchiveItem } from '@/features/videos/archive/archiveItem';
import { Page } from '@/shell/Page';
import { ServerView } from '@/ui/state';
import { backToList, textFailure } from '../contentFailure';
import { ReaderScope } from '../ReaderScope';
import { ArchiveArticle } from './ArchiveArticle';

const BACK = backToList('CONTENTS_ARCHIVE');

interface ArchiveArticleScreenProps {
  videoId: string;
  opensAtWords?: string;
}

/** The text of a recording. `videoId` is either of its two IDs. */
export function ArchiveArticleScreen({ videoId, opensAtWords }: ArchiveArticleScreenProps) {
  const query = useArchiveItem(videoId);
  const { data: item } = query;
  if (item) {
    return (
      <ReaderScope key={item.id}>
        <ArchiveArticle item={item} opensAtWords={opensAtWords} />
      </ReaderScope>
    );
  }
  return (
    <Page title="文稿">
      <ServerView
        query={query}
        isEmpty={(found) => found === null}
        loading="正在打开文章"
        failed={textFailure(BACK)}
        empty={{ title: '内容不存在', hint: '它可能已下架或链接有误。', action: BACK }}
      >
        {() => null}
      </ServerView>
    </Page>
  );
}
