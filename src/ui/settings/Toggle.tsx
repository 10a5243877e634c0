import { Switch } from 'react-native';
import { useTheme } from '@/ui/theme';

export interface ToggleProps {
  label: string;
  value: boolean;
  disabled: boolean;
  onValueChange: (next: boolean) => void;
}

export function Toggle({ label, value, disabled, onValueChange }: ToggleProps) {
  const { colors } = useTheme();
  return (
    <Switch
      accessibilityRole="switch"
      accessibilityLabel={label}
      accessibilityState={{ checked: value, disabled }}
      value={value}
      disabled={disabled}
      onValueChange={onValueChange}
      // The track has to be visible on its card when the switch is off, too.
      trackColor={{ true: colors['accent.playing'], false: colors['text.tertiary'] }}
    />
  );
}
