import { RowFrame, type RowProps } from './RowFrame';
import { Toggle } from './Toggle';

interface SwitchRowProps extends RowProps {
  value: boolean;
  onValueChange: (next: boolean) => void;
  disabled?: boolean;
}

export function SwitchRow({ value, onValueChange, disabled = false, ...row }: SwitchRowProps) {
  return (
    <RowFrame
      {...row}
      right={<Toggle label={row.label} value={value} disabled={disabled} onValueChange={onValueChange} />}
    />
  );
}
