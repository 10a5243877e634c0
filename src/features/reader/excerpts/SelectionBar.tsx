import { View } from 'react-native';
import { useFlag } from '@/core/services';
import { Icon, type IconGlyph, Pressable44, Surface, Text } from '@/ui/primitives';
import { BookmarkIcon, CopyIcon, RefreshIcon, SpeechBubbleIcon } from '@/ui/primitives/icons';
import { minHitTarget, useTheme } from '@/ui/theme';

interface SelectionBarProps {
  /** Missing when nothing can be saved. */
  onSaveExcerpt?: () => void;
  saving?: boolean;
  /** Why nothing can be saved. */
  statusLabel?: string;
  onReloadSource?: () => void;
  onCopy: () => void;
  onQuoteComment?: () => void;
}

/** The toolbar with the actions for selected text. */
export function SelectionBar({
  onSaveExcerpt,
  saving = false,
  statusLabel,
  onReloadSource,
  onCopy,
  onQuoteComment,
}: SelectionBarProps) {
  const { colors, components, spacing } = useTheme();
  const canComment = useFlag('public_comment_write');

  const entry = (label: string, icon: IconGlyph, onPress: () => void) => (
    <Pressable44 accessibilityLabel={label} aria-busy={saving} disabled={saving} onPress={onPress}>
      <View
        style={{
          minWidth: minHitTarget,
          minHeight: minHitTarget,
          alignItems: 'center',
          justifyContent: 'center',
          gap: spacing[1],
        }}
      >
        <Icon icon={icon} size={16} color={colors['toast.text']} />
        <Text role="micro" tone="onToast">
          {label}
        </Text>
      </View>
    </Pressable44>
  );
  return (
    <Surface
      radius="toast"
      // The page behind the toolbar may be just as dark.
      hairline="all"
      elevated
      accessibilityRole="toolbar"
      style={{
        alignSelf: 'center',
        gap: spacing[2],
        paddingHorizontal: components.toast.paddingX,
        paddingVertical: components.toast.paddingY,
        backgroundColor: colors['toast.bg'],
      }}
    >
      {statusLabel ? (
        <Text
          role="micro"
          tone="onToast"
          align="center"
          accessibilityLiveRegion="polite"
          style={{ maxWidth: 260, alignSelf: 'center' }}
        >
          {statusLabel}
        </Text>
      ) : null}
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: spacing[4] }}>
        {onSaveExcerpt ? entry(saving ? '正在保存' : '摘录', BookmarkIcon, onSaveExcerpt) : null}
        {entry('复制', CopyIcon, onCopy)}
        {onReloadSource ? entry('重新打开来源', RefreshIcon, onReloadSource) : null}
        {onQuoteComment && canComment ? entry('添加到评论', SpeechBubbleIcon, onQuoteComment) : null}
      </View>
    </Surface>
  );
}
