import { Pressable44, Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

interface SecretPanelProps {
  secret: string;
  hide: () => void;
}

/** Has no copy button, because other apps can read the clipboard. */
export const SecretPanel = ({ secret, hide }: SecretPanelProps) => (
  <Surface
    level="surface3.attention"
    radius="card"
    accessibilityRole="alert"
    style={{
      marginHorizontal: spacing.pageMargin,
      marginTop: spacing[3],
      padding: spacing[3],
      gap: spacing[2],
    }}
  >
    <Text role="callout">只显示这一次</Text>
    <Text role="caption" selectable={false}>
      {secret}
    </Text>
    <Pressable44 accessibilityLabel="我已保存，隐藏 key" onPress={hide} hitSlop={{ top: 8, bottom: 8 }}>
      <Text role="callout" tone="link">
        我已保存，立即隐藏
      </Text>
    </Pressable44>
  </Surface>
);
