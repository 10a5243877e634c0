import { useId, useState } from 'react';
import { View } from 'react-native';
import { isBlank } from '@/core/contract/typedText';
import { useFlag } from '@/core/services';
import { searchTarget } from '@/features/messaging/search/searchTarget';
import { pushPage } from '@/shell/openScreen';
import { SearchField, UncertaintyNotice } from '@/ui/form';
import { useSearch } from '@/ui/form/useSearch';
import { ListRow } from '@/ui/ListRow';
import { Pressable44, Text } from '@/ui/primitives';
import { SegmentBar } from '@/ui/SegmentBar';
import { EmptyState } from '@/ui/state';
import { ServerList } from '@/ui/state/ServerList';
import { spacing } from '@/ui/theme';
import type { MessageSearchResult } from './searchRows';
import { type SearchCategory, useMessageSearch } from './useMessageSearch';

const CATEGORIES: { value: SearchCategory; label: string }[] = [
  { value: 'all', label: '全部' },
  { value: '助理', label: '助理' },
  { value: '私信', label: '私信' },
  { value: '通知', label: '通知' },
];

export function MessageSearch() {
  const hasAssistant = useFlag('ai_features');
  const search = useSearch();
  const [category, setCategory] = useState<SearchCategory>('all');
  const { rows, query, failed, retryFailed } = useMessageSearch(search.submittedText, category);
  const submit = () => {
    search.submit();
    // Searching for the same text again retries the searches that have failed.
    if (search.text.trim() === search.submittedText) retryFailed();
  };
  return (
    <View style={{ flex: 1 }}>
      <View style={{ paddingVertical: spacing[3] }}>
        <SearchField
          autoFocus
          isLarge
          label={hasAssistant ? '搜索助理、私信与通知' : '搜索私信与通知'}
          placeholder="搜索会话与消息"
          value={search.text}
          onChangeText={search.change}
          onSubmit={submit}
        />
      </View>
      {search.submittedText ? (
        <SegmentBar
          label="结果种类"
          options={hasAssistant ? CATEGORIES : CATEGORIES.filter(({ value }) => value !== '助理')}
          value={category}
          onChange={setCategory}
          style={{ marginHorizontal: spacing.pageMargin, marginBottom: spacing[3] }}
        />
      ) : null}
      {failed.length > 0 ? (
        <View style={{ paddingHorizontal: spacing.pageMargin, paddingBottom: spacing[2] }}>
          <UncertaintyNotice>{`${failed.join('、')}搜索暂不可用，其它结果仍可查看`}</UncertaintyNotice>
        </View>
      ) : null}
      {search.submittedText ? (
        <ServerList
          key={`${category}/${search.submittedText}`}
          query={query}
          items={rows}
          search={search.submittedText}
          keyExtractor={({ key }) => key}
          renderItem={({ item }) => <ResultRow result={item} />}
          keyboardDismissMode="on-drag"
          loading="搜索中"
          empty={{ title: '没有匹配的消息' }}
        />
      ) : (
        // After closing the keyboard, the user needs another button to search.
        <EmptyState
          title="输入关键词开始搜索"
          action={isBlank(search.text) ? undefined : { label: '搜索', onPress: submit }}
        />
      )}
    </View>
  );
}

function ResultRow({ result: { category, title, preview, route, target } }: { result: MessageSearchResult }) {
  const previewId = useId();
  return (
    <Pressable44
      accessibilityLabel={`打开${category}结果：${title}`}
      // Screen readers also read the preview, because several results can have the same title. Browsers ignore
      // hints, and use the description instead.
      accessibilityHint={preview ?? undefined}
      aria-describedby={preview ? previewId : undefined}
      onPress={() => {
        if (target) searchTarget.set(target);
        pushPage(route);
      }}
    >
      <ListRow>
        <Text role="micro" tone="tertiary">
          {category}
        </Text>
        <Text role="headline" numberOfLines={1}>
          {title}
        </Text>
        {preview ? (
          <Text id={previewId} role="caption" tone="secondary" numberOfLines={2}>
            {preview}
          </Text>
        ) : null}
      </ListRow>
    </Pressable44>
  );
}
