import { ActionButton, type ActionButtonProps } from '@/ui/state';

/** A button that acts on a field's text. It is only as wide as its label, so that it does not look like a field. */
export const FieldButton = (props: Omit<ActionButtonProps, 'variant' | 'style'>) => (
  <ActionButton {...props} variant="quiet" style={{ alignSelf: 'flex-start' }} />
);
