import { View } from 'react-native';
import {
  AutoSleepTimerPicker,
  SleepTimerPicker,
  useAutoSleepMinutes,
  useSleepTimer,
} from '@/features/playback/sleepTimer';
import { Note } from '@/ui/form';
import { SettingsGroup, ValueRow } from '@/ui/settings';
import { spacing } from '@/ui/theme';

export function SleepTimerSection() {
  const autoMinutes = useAutoSleepMinutes();
  return (
    <>
      <SettingsGroup title="播放">
        <RemainingTime />
        <ValueRow
          label="锁屏后自动停止"
          value={autoMinutes === null ? '未开启' : `${autoMinutes} 分钟`}
          hint="以后每次：锁屏或切到后台就从头计时，回到 App 取消；本次定时优先"
        />
      </SettingsGroup>
      <View style={{ paddingHorizontal: spacing.pageMargin, gap: spacing[3] }}>
        <Note centred>本次定时停止（就这一次）</Note>
        <SleepTimerPicker variant="chips" />
        <Note centred>锁屏后自动停止（以后每次）</Note>
        <AutoSleepTimerPicker />
      </View>
    </>
  );
}

/** A component of its own, because it renders every second. */
function RemainingTime() {
  const { label } = useSleepTimer();
  return (
    <ValueRow
      label="本次定时停止"
      value={label === null ? '未设定' : `${label} 后暂停`}
      hint="就这一次：倒计时结束就暂停播放，然后自动清零"
    />
  );
}
