import { StyleSheet, TextInput, View } from 'react-native';
import { growsWithText } from '@/ui/form/growsWithText';
import { useInputStyle } from '@/ui/form/useInputStyle';
import { ActionButton } from '@/ui/state';
import { components, dynamicType, spacing } from '@/ui/theme';

interface MessageComposerProps {
  text: string;
  onChangeText: (text: string) => void;
  canReply: boolean;
  sendLabel: string;
  sendDisabled: boolean;
  onSend: () => void;
}

/** The row in which a message is written. */
export function MessageComposer({
  text,
  onChangeText,
  canReply,
  sendLabel,
  sendDisabled,
  onSend,
}: MessageComposerProps) {
  const { base, placeholderColor } = useInputStyle();
  return (
    <View style={styles.row}>
      <TextInput
        multiline
        accessibilityLabel="私信输入框"
        placeholder={canReply ? '发私信…' : '当前无法发送'}
        placeholderTextColor={placeholderColor}
        maxFontSizeMultiplier={dynamicType.uiMaxScale}
        // A field that is disabled while its text is sent would take the keyboard down.
        editable={canReply}
        value={text}
        onChangeText={onChangeText}
        style={[base, growsWithText, styles.field]}
      />
      <ActionButton label={sendLabel} disabled={sendDisabled} onPress={onSend} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing[2] },
  field: {
    flex: 1,
    minHeight: components.input.height,
    maxHeight: 120,
    paddingVertical: spacing[2] + 2,
    textAlignVertical: 'center',
  },
});
