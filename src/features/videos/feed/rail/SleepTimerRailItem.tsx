import { useState } from 'react';
import { useStore } from 'zustand';
import { formatSleepDeadlineClock } from '@/features/playback/nowPlaying';
import { isSleepTimerActive, sleepTimerStore } from '@/features/playback/sleepTimer';
import { useTimeFormat } from '@/ui/hooks';
import { TimerIcon } from '@/ui/primitives/icons';
import type { ContentRotation } from '../../player/rotation/gravityRotation';
import { RailButton } from './RailButton';
import { SleepTimerDialog } from './SleepTimerDialog';

/** Shows when playback will stop, and opens the sleep timer. */
export function SleepTimerRailItem({ rotation }: { rotation?: ContentRotation }) {
  const [open, setOpen] = useState(false);
  // Select only the deadline: the timer itself changes every second.
  const endsAt = useStore(sleepTimerStore, ({ timer }) => (isSleepTimerActive(timer) ? timer.endsAt : null));
  const clock = useTimeFormat()(formatSleepDeadlineClock, endsAt);
  return (
    <>
      <RailButton
        icon={TimerIcon}
        caption={clock ?? '定时'}
        a11y={clock ? `定时停止播放，${clock} 停止，可改期或取消` : '定时停止播放'}
        selected={clock !== null}
        onPress={() => setOpen(true)}
      />
      <SleepTimerDialog visible={open} rotation={rotation} onClose={() => setOpen(false)} />
    </>
  );
}
