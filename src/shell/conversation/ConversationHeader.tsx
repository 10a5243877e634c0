import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { goBack } from '@/shell/goBack';
import { EMPTY_LINE } from '@/shell/MeScreenHeader';
import { usePageTitle } from '@/shell/usePageTitle';
import { ProfileAvatar } from '@/ui/ProfileAvatar';
import { Icon, type IconGlyph, Pressable44, Surface, Text } from '@/ui/primitives';
import { ChevronLeftIcon } from '@/ui/primitives/icons';
import { components, spacing } from '@/ui/theme';
import { type AnchorRect, useAnchor } from './useAnchor';

export interface ConversationHeaderAction {
  icon: IconGlyph;
  /** Also the React key: unique within `actions`. */
  label: string;
  /** Gets the position of the button, for a menu beside it. */
  onPress(anchor: AnchorRect): void;
}

export interface ConversationHeaderProps {
  title: string;
  /** The number of lines. Only use more than one where the full title is shown nowhere else. */
  titleLines?: number;
  /** Its space is reserved while it is empty. */
  subtitle?: string;
  back?: boolean;
  /** Opens the profile of the user in the title. */
  onTitlePress?: () => void;
  avatarUrl?: string | null;
  /** Shown before the title instead of that image. */
  leading?: ReactNode;
  actions?: readonly ConversationHeaderAction[];
}

function HeaderAction({ icon, label, onPress }: ConversationHeaderAction) {
  const { ref, opener, measure } = useAnchor();
  return (
    <View ref={ref} collapsable={false}>
      <Pressable44
        ref={opener}
        visualSize={ACTION_SIZE}
        accessibilityLabel={label}
        testID={`header-action-${label}`}
        onPress={() => measure(onPress)}
      >
        <Icon icon={icon} />
      </Pressable44>
    </View>
  );
}

/** The bar above conversations, and above tabs that look the same: a title, and actions. */
export function ConversationHeader({
  title,
  titleLines = 1,
  subtitle,
  back = false,
  onTitlePress,
  avatarUrl,
  leading,
  actions = [],
}: ConversationHeaderProps) {
  const { top } = useSafeAreaInsets();
  const heading = usePageTitle(title, { hasMessageField: true });
  const avatar = <ProfileAvatar url={avatarUrl} name={title} size={AVATAR_SIZE} />;
  const words = (
    <>
      <Text
        ref={back && !onTitlePress ? heading : undefined}
        role="title2"
        numberOfLines={titleLines}
        accessibilityRole={onTitlePress ? undefined : 'header'}
      >
        {title}
      </Text>
      {subtitle === undefined ? null : (
        <Text role="micro" tone="secondary" numberOfLines={1}>
          {subtitle || EMPTY_LINE}
        </Text>
      )}
    </>
  );
  return (
    <Surface hairline={back ? 'bottom' : 'none'} testID="conversation-header" style={{ paddingTop: top }}>
      <View style={[styles.bar, { paddingLeft: back ? spacing[2] : spacing.pageMargin }]}>
        {back && (
          <Pressable44 visualSize={ACTION_SIZE} accessibilityLabel="返回" onPress={() => goBack()}>
            <Icon icon={ChevronLeftIcon} />
          </Pressable44>
        )}
        {leading ??
          (onTitlePress ? (
            <Pressable44
              visualSize={AVATAR_SIZE}
              testID="conversation-header-avatar"
              accessibilityLabel={`查看 ${title} 的资料`}
              onPress={onTitlePress}
            >
              {avatar}
            </Pressable44>
          ) : avatarUrl ? (
            avatar
          ) : null)}
        {onTitlePress ? (
          <View ref={back ? heading : undefined} accessibilityRole="header" style={styles.title}>
            <Pressable44 accessibilityLabel={title} onPress={onTitlePress}>
              {words}
            </Pressable44>
          </View>
        ) : (
          <View style={styles.title}>{words}</View>
        )}
        <View style={styles.actions}>
          {actions.map((action) => (
            <HeaderAction key={action.label} {...action} />
          ))}
        </View>
      </View>
    </Surface>
  );
}

const ACTION_SIZE = 32;
const AVATAR_SIZE = components.conversationProfileCard.headerAvatar;

const styles = StyleSheet.create({
  bar: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[3],
    paddingVertical: spacing[2],
    paddingRight: spacing[2],
  },
  title: { flex: 1, justifyContent: 'center' },
  actions: { flexDirection: 'row', alignItems: 'center', gap: spacing[3] },
});
