import { useRef, useState } from 'react';
import { View } from 'react-native';
import { ApiError, TransportError } from '@/core/operations';
import { Surface, Text } from '@/ui/primitives';
import { ActionButton, ServerView } from '@/ui/state';
import { ServerList, type ServerListHandle } from '@/ui/state/ServerList';
import type { ServerPages, ServerQuery } from '@/ui/state/serverQuery';
import { useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

const unreachable = new TransportError('network');
const refused = new ApiError({ status: 500, code: 'INTERNAL', requestId: 'req_7f3a91c2d4' });
const idle = { data: undefined, error: null, isFetching: false, isPaused: false, refetch: () => {} };

const READS: Record<string, ServerQuery<string>> = {
  读取中: { ...idle, isFetching: true },
  离线: { ...idle, isPaused: true },
  失败: { ...idle, error: refused },
  空: { ...idle, data: '' },
  离线时的旧内容: { ...idle, data: '上次读到的内容', error: unreachable },
  没能更新的旧内容: { ...idle, data: '上次读到的内容', error: refused },
};

const PAGE = 20;
const MOST = 60;
const rowsFrom = (first: number, count: number) => Array.from({ length: count }, (_, row) => first + row);

/** Works without a server: its pages arrive after a moment, and fail on request. */
function LiveList() {
  const { scheme, spacing } = useTheme();
  const [rows, setRows] = useState(() => rowsFrom(1, PAGE));
  const [state, setState] = useState<'idle' | 'loading' | 'failed'>('idle');
  const [fails, setFails] = useState(false);
  const [isOpen, setIsOpen] = useState(true);
  const list = useRef<ServerListHandle>(null);
  const later = (then: () => void) => new Promise<void>((done) => setTimeout(() => done(then()), 600));
  const query: ServerPages = {
    ...idle,
    data: rows,
    hasNextPage: (rows.at(-1) ?? 0) < MOST,
    isFetching: state === 'loading',
    isFetchingNextPage: state === 'loading',
    isFetchNextPageError: state === 'failed',
    error: state === 'failed' ? refused : null,
    fetchNextPage: () => {
      setState('loading');
      return later(() => {
        setState(fails ? 'failed' : 'idle');
        if (!fails) setRows((shown) => [...shown, ...rowsFrom((shown.at(-1) ?? 0) + 1, PAGE)]);
      });
    },
    refetch: () => later(() => setRows((shown) => [(shown[0] ?? 1) - 1, ...shown])),
  };
  return (
    <>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing[2] }}>
        <ActionButton
          variant="quiet"
          label="上面来了新行"
          onPress={() => setRows((shown) => [...rowsFrom((shown[0] ?? 1) - 3, 3), ...shown])}
        />
        <ActionButton
          variant="quiet"
          label={fails ? '让下一页成功' : '让下一页失败'}
          onPress={() => setFails(!fails)}
        />
        <ActionButton variant="quiet" label="回到顶部" onPress={() => list.current?.scrollToTop()} />
        <ActionButton
          variant="quiet"
          label={isOpen ? '离开列表' : '回到列表'}
          onPress={() => setIsOpen(!isOpen)}
        />
      </View>
      <Surface hairline="all" style={{ height: 320 }}>
        {isOpen ? (
          <ServerList
            ref={list}
            name={`gallery ${scheme}`}
            testID="gallery-list"
            query={query}
            items={rows}
            keyExtractor={String}
            endLabel={`已显示全部 ${rows.length} 条`}
            renderItem={({ item }) => (
              <Text
                style={{ padding: spacing[4] }}
              >{`第 ${item} 行${item % 5 === 0 ? '，说得长一些，放大文字后会占好几行的高度' : ''}`}</Text>
            )}
          />
        ) : null}
      </Surface>
    </>
  );
}

function Content() {
  return (
    <>
      {Object.entries(READS).map(([name, query]) => (
        <Surface key={name} hairline="all" style={{ minHeight: 240 }}>
          <ServerView
            query={query}
            isEmpty={(text) => text === ''}
            empty={{ title: '还没有摘录', hint: '阅读时长按文字即可保存到这里' }}
          >
            {(text) => <Text style={{ padding: 16 }}>{text}</Text>}
          </ServerView>
        </Surface>
      ))}
      <LiveList />
    </>
  );
}

export const serverData: GallerySection = { title: 'Server data', Content };
