import { ActionButton, type ActionButtonProps } from '@/ui/state';
import { components } from '@/ui/theme';

/** The button beside a `MessageField`, as high as one line of that field. */
export const SendButton = ({
  label = '发送',
  ...button
}: Omit<ActionButtonProps, 'label' | 'height' | 'style' | 'variant'> & { label?: string }) => (
  <ActionButton {...button} label={label} height={components.input.height} />
);
