import { View } from 'react-native';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { OverlayModal } from './toasts/OverlayModal';

interface ConfirmDialogProps {
  visible: boolean;
  title: string;
  body?: string;
  confirmLabel: string;
  cancelLabel?: string;
  confirmDisabled?: boolean;
  onConfirm: () => void;
  onCancel: () => void;
}

/** Asks before something that cannot be taken back. Stays open until the caller closes it. */
export function ConfirmDialog({
  visible,
  title,
  body,
  confirmLabel,
  cancelLabel = '取消',
  confirmDisabled = false,
  onConfirm,
  onCancel,
}: ConfirmDialogProps) {
  const { colors, components, spacing } = useTheme();
  const button = { minHeight: components.button.heightMd, justifyContent: 'center' } as const;
  return (
    <OverlayModal visible={visible} transparent animationType="fade" onRequestClose={onCancel}>
      <View
        style={{
          flex: 1,
          justifyContent: 'center',
          padding: spacing[6],
          backgroundColor: colors['overlay.scrim'],
        }}
      >
        <Surface
          level="elevated"
          radius="sheet"
          elevated
          accessibilityRole="alert"
          accessibilityViewIsModal
          style={{ padding: spacing[5], gap: spacing[3] }}
        >
          <Text role="headline" align="center">
            {title}
          </Text>
          {body ? (
            <Text role="caption" tone="secondary" align="center">
              {body}
            </Text>
          ) : null}
          <View style={{ gap: spacing[2] }}>
            <Pressable44 accessibilityLabel={confirmLabel} disabled={confirmDisabled} onPress={onConfirm}>
              <Surface
                radius="button"
                style={[
                  button,
                  { backgroundColor: colors['danger.fill'], opacity: confirmDisabled ? 0.5 : 1 },
                ]}
              >
                <Text role="callout" tone="danger" align="center">
                  {confirmLabel}
                </Text>
              </Surface>
            </Pressable44>
            <Pressable44 accessibilityLabel={cancelLabel} onPress={onCancel}>
              <Surface level="surface" hairline="all" radius="button" style={button}>
                <Text role="callout" align="center">
                  {cancelLabel}
                </Text>
              </Surface>
            </Pressable44>
          </View>
        </Surface>
      </View>
    </OverlayModal>
  );
}
