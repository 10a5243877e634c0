import { StyleSheet, View } from 'react-native';
import { ResolvedProfileAvatar } from '@/features/messaging/ResolvedProfileAvatar';
import { formatBadge } from '@/shell/tabs/formatBadge';
import { useFontScale, useTimeFormat } from '@/ui/hooks';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { BellIcon, BellOffIcon, BookmarkIcon, MicroscopeIcon, SparklesIcon } from '@/ui/primitives/icons';
import { components, radius, spacing, useTheme } from '@/ui/theme';
import { type ChatRow, rowAccessibilityLabel, subtitleParts } from './chatRow';
import { formatRowTime } from './rowTime';

interface ChatListItemProps {
  row: ChatRow;
  onPress: (row: ChatRow) => void;
}

export function ChatListItem({ row, onPress }: ChatListItemProps) {
  const { colors } = useTheme();
  const format = useTimeFormat();
  const time = format(formatRowTime, row.timestamp);
  const { prefix, voiceChip, text } = subtitleParts(row);
  // In large text, one line has no room for the end of the title, which tells research jobs apart.
  const isLarge = useFontScale() > 1.2;
  return (
    <Pressable44 accessibilityLabel={rowAccessibilityLabel(row, time)} onPress={() => onPress(row)}>
      <Surface level={row.pinned ? 'surface' : 'canvas'} style={styles.row}>
        <Avatar row={row} />
        <View style={[styles.body, { borderBottomColor: colors['border.hairline'] }]}>
          <View style={styles.line}>
            {row.pinned ? <Icon icon={BookmarkIcon} size={16} tone="secondary" /> : null}
            <Text role="headline" numberOfLines={isLarge ? 2 : 1} style={styles.wide}>
              {row.title}
            </Text>
            <Text role="micro" tone="secondary" tabular style={styles.time}>
              {time}
            </Text>
          </View>
          <View style={styles.line}>
            {voiceChip && prefix ? (
              <Text role="caption" tone="secondary" style={styles.whole}>
                {prefix.trim()}
              </Text>
            ) : null}
            {voiceChip ? (
              <Surface radius="chip" style={[styles.chip, { backgroundColor: colors['danger.fill'] }]}>
                <Text role="micro" color={colors['danger.text']}>
                  {voiceChip}
                </Text>
              </Surface>
            ) : null}
            <Text role="caption" tone="secondary" numberOfLines={1} style={styles.wide}>
              {voiceChip ? text : prefix + text.replace(/\s+/g, ' ')}
            </Text>
            {row.muted ? <Icon icon={BellOffIcon} size={16} tone="secondary" /> : null}
          </View>
        </View>
      </Surface>
    </Pressable44>
  );
}

const RESEARCH_TONES = { running: 'warn', done: 'playing', failed: 'danger' } as const;

function Portrait({ row }: { row: ChatRow }) {
  const { colors } = useTheme();
  const { kind, title, avatarUrl, profileRef, pinned, outcome = 'running' } = row;
  if (kind === 'human') {
    return (
      <ResolvedProfileAvatar key={row.key} profileRef={profileRef} url={avatarUrl} name={title} size={SIZE} />
    );
  }
  if (kind === 'ai') {
    return (
      <View style={[styles.sign, styles.assistant, { backgroundColor: colors['accent.ai'] }]}>
        <Icon icon={SparklesIcon} size={22} tone="ai" />
      </View>
    );
  }
  return (
    <Surface level={pinned ? 'canvas' : 'surface'} style={styles.sign}>
      {kind === 'research' ? (
        <Icon icon={MicroscopeIcon} size={22} tone={RESEARCH_TONES[outcome]} />
      ) : (
        <Icon icon={BellIcon} size={22} tone="secondary" />
      )}
    </Surface>
  );
}

/** The avatar with the unread count. Muted conversations have only a dot. */
function Avatar({ row }: { row: ChatRow }) {
  const { colors } = useTheme();
  const { unread, muted, pinned } = row;
  const badge = muted ? null : formatBadge(unread);
  const ring = {
    backgroundColor: colors['badge.fill'],
    borderColor: colors[pinned ? 'bg.surface' : 'bg.canvas'],
  };
  return (
    <View>
      <Portrait row={row} />
      {badge ? (
        <View style={[styles.mark, styles.badge, ring]}>
          <Text role="micro" tone="onBadge" tabular maxFontSizeMultiplier={MAX_TEXT_SCALE}>
            {badge}
          </Text>
        </View>
      ) : muted && unread > 0 ? (
        <View style={[styles.mark, styles.dot, ring]} />
      ) : null}
    </View>
  );
}

/** The badge has a fixed size, so its text must not grow much. */
const MAX_TEXT_SCALE = 1.2;
const SIZE = components.listItem.avatarChat;
const RING = 2;
const DOT = components.tabBar.redDot + 2 * RING;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[3],
    minHeight: components.listItem.chatRow,
    paddingLeft: spacing.pageMargin,
  },
  body: {
    flex: 1,
    alignSelf: 'stretch',
    justifyContent: 'center',
    gap: 2,
    paddingVertical: spacing[2],
    paddingRight: spacing.pageMargin,
    borderBottomWidth: 1,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing[1] },
  // Without `minWidth`, browsers let a long URL push the time out of the row.
  wide: { flex: 1, minWidth: 0 },
  whole: { flexShrink: 0 },
  time: { flexShrink: 0, marginLeft: spacing[1] },
  chip: {
    flexShrink: 0,
    minHeight: components.badge.height,
    justifyContent: 'center',
    paddingHorizontal: spacing[1],
  },
  sign: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius['avatar.platform'],
  },
  assistant: { borderRadius: radius['avatar.ai'] },
  mark: { position: 'absolute', top: -RING, right: -RING, borderWidth: RING, borderRadius: radius.pill },
  badge: {
    minWidth: components.badge.minWidth + 2 * RING,
    height: components.badge.height + 2 * RING,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing[1],
  },
  dot: { width: DOT, height: DOT },
});
