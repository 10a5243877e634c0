import { View } from 'react-native';
import { setAutoSleepMinutes, useAutoSleepMinutes } from './autoSleepTimerStore';
import { SLEEP_TIMER_OPTIONS } from './sleepTimer';
import { chipRow, TimerChip } from './TimerChip';

/** Sets after how many minutes playback stops once the user has left the app. */
export function AutoSleepTimerPicker() {
  const minutes = useAutoSleepMinutes();
  return (
    <View testID="auto-sleep-timer-picker" style={chipRow}>
      {[null, ...SLEEP_TIMER_OPTIONS].map((option) => {
        const label = option === null ? '关闭' : `${option} 分钟`;
        return (
          <TimerChip
            key={label}
            label={label}
            accessibilityLabel={`锁屏自动停止 ${label}`}
            selected={minutes === option}
            onPress={() => setAutoSleepMinutes(option)}
          />
        );
      })}
    </View>
  );
}
