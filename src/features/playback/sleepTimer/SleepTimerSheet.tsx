import { BottomSheet } from '@/ui/sheets/BottomSheet';
import { SleepTimerPicker } from './SleepTimerPicker';

interface SleepTimerSheetProps {
  visible: boolean;
  onArmed: () => void;
  onClose: () => void;
}

export function SleepTimerSheet({ visible, onArmed, onClose }: SleepTimerSheetProps) {
  return (
    <BottomSheet testID="zen-sleep-timer-sheet" title="睡眠定时" visible={visible} onClose={onClose}>
      <SleepTimerPicker variant="rows" onArmed={onArmed} />
    </BottomSheet>
  );
}
