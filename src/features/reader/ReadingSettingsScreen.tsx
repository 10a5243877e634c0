import { View } from 'react-native';
import type { MeRecord } from '@/core/contract/records/account';
import { useMe } from '@/features/me/useMe';
import { choiceLabel, READER_CHOICES } from '@/features/reader/shell/readerChoices';
import { useZenPreferences } from '@/features/zen/useZenPreferences';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { RequireSession } from '@/shell/session/RequireSession';
import { Text } from '@/ui/primitives';
import { SettingsGroup, ValueRow } from '@/ui/settings';
import { ActionButton, ServerView } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';

export const ReadingSettingsScreen = () => (
  <Page title="阅读与采集" testID="READER_SETTINGS">
    <RequireSession reason="登录后管理阅读与采集">
      <ReadingBody />
    </RequireSession>
  </Page>
);

function ReadingBody() {
  const me = useMe();
  return (
    <ServerView query={me} loading="加载阅读设置" failed={{ title: '阅读设置暂不可用' }}>
      {({ personalization }) => (
        <PageScroll>
          <SettingsGroup title="阅读">
            <ValueRow label="阅读字体" value={fontLabel(personalization)} hint="字体白名单由服务端提供" />
          </SettingsGroup>
          <SkippedTracks />
          <Text role="micro" tone="tertiary" style={{ paddingHorizontal: spacing.pageMargin }}>
            摘录没有开关：在阅读器里长按选中文字，浮条上点「摘录」即可保存。字号、行高、字距、页宽、对齐、背景和字色目前保存在本机；阅读字体会随账号同步。
          </Text>
        </PageScroll>
      )}
    </ServerView>
  );
}

const fontLabel = ({ reader: { font } }: MeRecord['personalization']) =>
  font === null ? '跟随系统' : choiceLabel<string>(READER_CHOICES.fontId, font);

function SkippedTracks() {
  const { prefs, restoreTracks } = useZenPreferences();
  const { skippedTrackIds } = prefs;
  const clear = async () => {
    const { outcome } = await restoreTracks(skippedTrackIds);
    if (outcome === 'refused') showToast('保存失败，请重试');
  };
  return (
    <>
      <SettingsGroup title="静澜">
        <ValueRow label="已跳过曲目" value={`${skippedTrackIds.length} 首`} />
      </SettingsGroup>
      <View style={{ paddingHorizontal: spacing.pageMargin }}>
        <ActionButton
          variant="quiet"
          label="清除已跳过"
          disabled={skippedTrackIds.length === 0}
          onPress={clear}
        />
      </View>
    </>
  );
}
