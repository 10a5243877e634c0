import { StyleSheet, TextInput, View } from 'react-native';
import { useInputStyle } from '@/ui/form/useInputStyle';
import { Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { SLEEP_TIMER_RANGE_HINT } from './sleepTimer';
import { TimerChip } from './TimerChip';

interface CustomDurationProps {
  text: string;
  isInvalid: boolean;
  centred: boolean;
  onChangeText: (text: string) => void;
  onConfirm: () => void;
}

export function CustomDuration({ text, isInvalid, centred, onChangeText, onConfirm }: CustomDurationProps) {
  const { components, dynamicType, spacing } = useTheme();
  const { base, placeholderColor } = useInputStyle();
  return (
    <View
      testID="sleep-timer-custom"
      style={[
        styles.row,
        { gap: spacing[3] },
        centred ? { justifyContent: 'center' } : { paddingHorizontal: spacing.pageMargin },
      ]}
    >
      <Surface level="surface" radius="input" hairline="all" style={styles.field}>
        <TextInput
          accessibilityLabel="自定义睡眠定时分钟数"
          placeholder="分钟"
          placeholderTextColor={placeholderColor}
          keyboardType="number-pad"
          inputMode="numeric"
          maxLength={4}
          returnKeyType="done"
          maxFontSizeMultiplier={dynamicType.uiMaxScale}
          value={text}
          onChangeText={onChangeText}
          onSubmitEditing={onConfirm}
          style={[base, styles.input, { minHeight: components.input.height }]}
        />
      </Surface>
      <TimerChip label="确定" accessibilityLabel="设定自定义睡眠定时" onPress={onConfirm} />
      <Text role="caption" tone={isInvalid ? 'danger' : 'tertiary'} accessibilityLiveRegion="polite">
        {isInvalid ? `请输入 ${SLEEP_TIMER_RANGE_HINT}` : SLEEP_TIMER_RANGE_HINT}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', width: '100%', paddingVertical: 8 },
  field: { width: 96 },
  input: { textAlign: 'center' },
});
